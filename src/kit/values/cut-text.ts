/** The beginning of a text. It never ends in half an emoji, which many databases refuse. */
export const cutText = (text: string, length: number): string => text.slice(0, length).replace(/[\uD800-\uDBFF]$/, "");
