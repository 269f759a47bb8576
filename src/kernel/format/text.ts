/** "hello world-wide" as "Hello World-Wide"; the rest of each word stays as it is. */
export const capitalizeWords = (text: string): string =>
  text.replace(/(?<![\p{L}\p{N}_]['’]?)\p{L}/gu, (first) => first.toUpperCase());

/** "event-ops-TEAM" as "Event Ops Team". */
export const titleCaseFromSlug = (slug: string | null | undefined): string =>
  capitalizeWords((slug ?? "").replaceAll("-", " ").toLowerCase());

/** Fills the placeholders of "Hello {name}, {count} new" in turn, whatever their names. */
export function fillPlaceholders(template = "", values: readonly unknown[] = []): string {
  let next = 0;
  return template.replace(/\{.*?\}/g, () => String(values[next++] ?? ""));
}

export const isValidEmail = (text: string): boolean => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text);

export { isValidEmail as validateEmail };

// Letters that don't come apart into a Latin one and its accent.
const latin = new Map(
  (
    "æ=ae ø=o œ=oe ß=ss ł=l đ=d ð=d þ=th ı=i " +
    "а=a б=b в=v г=g д=d е=e ё=e ж=zh з=z и=i й=i к=k л=l м=m н=n о=o п=p р=r с=s т=t у=u " +
    "ф=f х=h ц=ts ч=ch ш=sh щ=shch ъ= ы=y ь= э=e ю=yu я=ya"
  )
    .split(" ")
    .map((pair): [string, string] => [pair[0]!, pair.slice(2)]),
);

/** A part of a web address made of a name: "Café Ærø & Søn" as "cafe-aero-son". */
export function slugify(text: string, separator = "-"): string {
  const letters = text.toLowerCase().replace(/./gu, (letter) => latin.get(letter) ?? letter);
  const words = letters
    .normalize("NFKD")
    .replace(/\p{M}/gu, "")
    .match(/[a-z0-9]+/g);
  return (words ?? []).join(separator);
}

/** What an HTML fragment says, one line per paragraph. Nothing in it runs or loads. */
export function htmlToText(html: string): string {
  const { body } = new DOMParser().parseFromString(html, "text/html");
  for (const block of body.querySelectorAll("br, p, div, li, h1, h2, h3, h4, h5, h6")) block.after("\n");
  for (const hidden of body.querySelectorAll("script, style")) hidden.remove();
  return (body.textContent ?? "").replace(/\s*\n\s*/g, "\n").trim();
}
