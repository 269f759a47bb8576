// The default alphabet of 3GPP TS 23.038, and its extension table, whose characters take two places.
const GSM =
  "@£$¥èéùìòÇ\nØø\rÅåΔ_ΦΓΛΩΠΨΣΘΞÆæßÉ !\"#¤%&'()*+,-./0123456789:;<=>?¡ABCDEFGHIJKLMNOPQRSTUVWXYZÄÖÑÜ§¿abcdefghijklmnopqrstuvwxyzäöñüà";
const EXTENSION = "\f^{}\\[~]|€";

/**
 * The parts that a text takes. In a message of several, each gives up some room to the header that joins them, and a
 * character of two places is never split between two of them.
 */
export function countSms(text: string) {
  const characters = Array.from(text);
  const unicodeCharacter = characters.find((each) => !GSM.includes(each) && !EXTENSION.includes(each));
  const sizes = characters.map((each) => (!unicodeCharacter && EXTENSION.includes(each) ? 2 : each.length));
  const [alone, joined] = unicodeCharacter ? [70, 67] : [160, 153];
  const room = sizes.reduce((sum, size) => sum + size, 0) > alone ? joined : alone;
  let [segments, left] = [0, 0];
  for (const size of sizes) {
    if (size > left) [segments, left] = [segments + 1, room];
    left -= size;
  }
  return { characters: text.length, segments, unicodeCharacter };
}

export const withTag = (text: string, tag: string): string => (/\S$/.test(text) ? `${text} ${tag}` : text + tag);
