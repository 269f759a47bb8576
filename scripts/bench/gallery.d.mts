/**
 * Returns nothing; the built gallery is left in `outDir`.
 */
export function buildGallery(outDir: string): void;
