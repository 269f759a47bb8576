export function buildPages(outDir?: string): string;
