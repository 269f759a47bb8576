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

/** What may stay of a typed slug: Latin letters, digits, `otherSigns` and the separator, which also stands for blanks. */
export const cleanTypedSlug = (typed: string, separator = "-", otherSigns = ""): string =>
  typed
    .replace(/\s+/g, separator)
    .replace(/[^a-zA-Z0-9]/g, (sign) => ((separator + otherSigns).includes(sign) ? sign : ""));
