/** The ratio that accessibility guidelines ask of large text. */
const LEAST_CONTRAST = 3;

/** From 0 for black to 1 for white. */
export function luminanceOf(colour: string): number {
  const digits = colour.length === 4 ? colour.replaceAll(/\w/g, "$&$&") : colour;
  const [red = 0, green = 0, blue = 0] = [1, 3, 5]
    .map((at) => Number.parseInt(digits.slice(at, at + 2), 16) / 255)
    .map((share) => (share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4));
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

export function isHardToRead(colours: string[]): boolean {
  const lights = colours.map((colour) => luminanceOf(colour) + 0.05);
  return Math.max(...lights) / Math.min(...lights) < LEAST_CONTRAST;
}
