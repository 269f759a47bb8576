import { numberFormat } from "./formatters";

interface Separators {
  decimal: string;
  group: string;
}

/** The marks that the locale writes in numbers; a group space of any width comes as a plain one. */
export function localeSeparators(locale?: string): Separators {
  try {
    const parts = numberFormat(locale).formatToParts(1234567.5);
    const find = (type: string) => parts.find((part) => part.type === type)?.value;
    return { decimal: find("decimal") ?? ".", group: (find("group") ?? ",").replace(/\s/g, " ") };
  } catch {
    return { decimal: ".", group: "," };
  }
}

/** Whether the mark splits the digits into thousands; "0,500" is a fraction, for no group starts with a zero. */
function groupsThousands(text: string, mark: string): boolean {
  const [first = "", ...rest] = text.split(mark);
  return rest.length > 0 && /^[1-9]\d{0,2}$/.test(first) && rest.every((part) => /^\d{3}$/.test(part));
}

/** The mark before the fraction: "" when every mark only groups thousands, null when the text is no figure. */
function findDecimalMark(text: string, localeDecimal: string): string | null {
  const marks = text.match(/[.,]/g) ?? [];
  const last = marks.at(-1);
  if (!last || new Set(marks).size === 2) return last ?? "";
  if (last !== localeDecimal && groupsThousands(text, last)) return "";
  return marks.length === 1 ? last : null;
}

/**
 * What people type as a figure, as plain decimal text: "1,250.50" is "1250.5". Null for all else, for what could be two
 * numbers, and for more decimals than allowed: "1.500" is 1500 in German, and in English no whole number. "12.0" is one, as
 * many programs write it.
 */
export function readFigure(typed: string, locale?: string, decimals = 0): string | null {
  const written = typed.normalize("NFKC");
  // "12 50" could be 12.50: blanks only stand between thousands.
  if (/\d[\s'’]+(?=\d)(?!\d{3}(?!\d))/.test(written)) return null;
  const plain = written.replace(/[\s'’]/g, "");
  const [, minus, text] = /^([-−]?)(?=[.,]*\d)([\d.,]+)$/.exec(plain) ?? [];
  const mark = text ? findDecimalMark(text, localeSeparators(locale).decimal) : null;
  if (!text || mark === null) return null;

  const at = mark ? text.lastIndexOf(mark) : text.length;
  const fraction = text.slice(at + 1).replace(decimals ? "" : /^00?$/, "");
  let whole = text.slice(0, at);
  const group = whole.match(/[.,]/)?.[0];
  if (group) {
    if (group === mark || !groupsThousands(whole, group)) return null;
    whole = whole.replaceAll(group, "");
  }
  if (fraction.length > decimals || !Number.isSafeInteger(Number(whole + fraction))) return null;

  const figure = `${whole.replace(/^0+/, "") || 0}.${fraction}`.replace(/\.0*$|(?<=\.\d*)0+$/, "");
  return minus && figure !== "0" ? `-${figure}` : figure;
}
