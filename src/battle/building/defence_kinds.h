#pragma once

#include "battle/building/build_class.h"

// Defences that attack in a way of their own. Cannon and arrow tower need none: their figures say all.

class Build_Cancon2 : public Build_Class {  // mortar: its shell comes down where the target stood
public:
    using Build_Class::Build_Class;

protected:
    void getAttackWeapon() override;
    void weaponMoved(double dt) override { flyTimed(dt); }
    void attackEnd(const BuildShot& shot) override;
};

class Build_FKHJ : public Build_Class {  // anti-air rockets
public:
    using Build_Class::Build_Class;

protected:
    void weaponMoved(double dt) override { flyTimed(dt); }
};

class Build_FST : public Build_Class {  // mage tower: burns whoever is near, on the ground and above
public:
    using Build_Class::Build_Class;

protected:
    void weaponMoved(double dt) override { flyTimed(dt); }
    void attackEnd(const BuildShot& shot) override;
};

class Build_DCT : public Build_Class {  // hidden tower: its beam hits whom it aims at when the beam ends
public:
    using Build_Class::Build_Class;

protected:
    void getAttackWeapon() override;
    void weaponMoved(double dt) override { flyTimed(dt); }
    void attackEnd(const BuildShot& shot) override;
    void targetLoseLife(SoldierBase& unit, double damage) override;
};
