const lettersOf = (pairs: string) => new Map(pairs.split(" ").map((pair) => [pair[0]!, pair.slice(2)]));
// Letters that don't come apart into a Latin one and its accent.
const latin = lettersOf("æ=ae ø=o œ=oe ß=ss ł=l đ=d ð=d þ=th ı=i");
const cyrillic = lettersOf(
  "а=a б=b в=v г=g д=d е=e ж=zh з=z и=i к=k л=l м=m н=n о=o п=p р=r с=s т=t у=u " +
    "ф=f х=h ц=ts ч=ch ш=sh щ=shch ъ= ы=y ь= э=e ю=yu я=ya",
);
const spell = (text: string, letters: Map<string, string>) =>
  text.replace(/[\u0080-\uffff]/g, (letter) => letters.get(letter) ?? letter);

/** In lower case and without accents: "Ærø" as "aero". */
export const plainLetters = (text: string): string =>
  spell(
    text
      .normalize("NFKD")
      .replace(/[\u0300-\u036f]/g, "")
      .toLowerCase(),
    latin,
  );

/** A part of a web address made of a name: "Café Ærø & Søn" as "cafe-aero-son". */
export const slugify = (text: string, separator = "-"): string =>
  (spell(plainLetters(text), cyrillic).match(/[a-z0-9]+/g) ?? []).join(separator);

/** What may stay of a typed slug: Latin letters, digits, `otherSigns` and the separator, which also stands for blanks. */
export const cleanTypedSlug = (typed: string, separator = "-", otherSigns = ""): string =>
  typed
    .replace(/\s+/g, separator)
    .replace(/[^a-zA-Z0-9]/g, (sign) => ((separator + otherSigns).includes(sign) ? sign : ""));
