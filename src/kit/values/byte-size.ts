/** How many bytes a text takes in UTF-8, by which the platform limits what goes onto visitors' pages. */
export const byteSize = (text: string): number => new TextEncoder().encode(text).length;
