/* Fills triangles for camera.py, which compiles this file when it is first needed. */

struct box { int x0, y0, x1, y1; };

static struct box around(const double *p, int width, int height)
{
    struct box b = { 1 << 30, 1 << 30, 0, 0 };
    for (int i = 0; i < 3; i++) {
        int x = (int)p[i * 3], y = (int)p[i * 3 + 1];
        if (x < b.x0) b.x0 = x;
        if (y < b.y0) b.y0 = y;
        if (x + 2 > b.x1) b.x1 = x + 2;
        if (y + 2 > b.y1) b.y1 = y + 2;
    }
    if (b.x0 < 0) b.x0 = 0;
    if (b.y0 < 0) b.y0 = 0;
    if (b.x1 > width) b.x1 = width;
    if (b.y1 > height) b.y1 = height;
    return b;
}

/* places: x, y, depth of each corner. data: six values of each corner. values: seven of each pixel, the last its material.
   With a mask only that is filled, whatever the depth. */
void fill(int width, int height, double *depth, float *values, unsigned char *mask,
          int count, const double *places, const double *data, const int *materials)
{
    for (int t = 0; t < count; t++) {
        const double *p = places + t * 9;
        double area = (p[3] - p[0]) * (p[7] - p[1]) - (p[6] - p[0]) * (p[4] - p[1]);
        if (area < 1e-6 && area > -1e-6) continue;
        struct box b = around(p, width, height);
        for (int y = b.y0; y < b.y1; y++)
            for (int x = b.x0; x < b.x1; x++) {
                double dx = x + 0.5 - p[0], dy = y + 0.5 - p[1];
                double second = (dx * (p[7] - p[1]) - (p[6] - p[0]) * dy) / area;
                double third = ((p[3] - p[0]) * dy - dx * (p[4] - p[1])) / area;
                double first = 1 - second - third;
                if (first < -1e-4 || second < -1e-4 || third < -1e-4) continue;
                long at = (long)y * width + x;
                if (mask) { mask[at] = 255; continue; }
                double near = first * p[2] + second * p[5] + third * p[8];
                if (near <= depth[at]) continue;
                depth[at] = near;
                const double *d = data + t * 18;
                for (int i = 0; i < 6; i++) values[at * 7 + i] = (float)(first * d[i] + second * d[6 + i] + third * d[12 + i]);
                values[at * 7 + 6] = (float)materials[t];
            }
    }
}
