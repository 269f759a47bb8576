/**
 * Types for the build script: `buildPages` returns the folder that `compressPages` takes.
 */
export function buildPages(outDir?: string): string;
export function compressPages(outDir: string): Promise<void>;
