def write(blocks, out):
    pass
