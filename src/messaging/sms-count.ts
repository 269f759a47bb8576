// The default alphabet of 3GPP TS 23.038, and its extension table, whose characters take two places.
const GSM =
  "@£$¥èéùìòÇ\nØø\rÅåΔ_ΦΓΛΩΠΨΣΘΞÆæßÉ !\"#¤%&'()*+,-./0123456789:;<=>?¡ABCDEFGHIJKLMNOPQRSTUVWXYZÄÖÑÜ§¿abcdefghijklmnopqrstuvwxyzäöñüà";
const EXTENSION = "\f^{}\\[~]|€";

/** The parts that a text takes. In a message of several, each gives up some room to the header that joins them. */
export function countSms(text: string) {
  const characters = Array.from(text);
  const unicodeCharacter = characters.find((each) => !GSM.includes(each) && !EXTENSION.includes(each));
  const places = unicodeCharacter
    ? text.length
    : text.length + characters.filter((each) => EXTENSION.includes(each)).length;
  const [alone, joined] = unicodeCharacter ? [70, 67] : [160, 153];
  return { characters: text.length, segments: Math.ceil(places / (places > alone ? joined : alone)), unicodeCharacter };
}

export const withTag = (text: string, tag: string): string => (/\S$/.test(text) ? `${text} ${tag}` : text + tag);
