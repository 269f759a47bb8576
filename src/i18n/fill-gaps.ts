export interface Texts {
  [key: string]: string | Texts;
}

const FORM = /_(zero|one|two|few|many|other)$/;

/** One text in its forms for different numbers, such as `orders_one` and `orders_other`. */
export interface PluralGroup {
  /** "orders" */
  name: string;
  /** The keys of two of its forms. One of them may stand without an ending. */
  singular: string;
  general: string;
}

/** The group that a key belongs to. An ending alone doesn't make one: "too_many" is a text of its own. */
export function pluralGroup(key: string, texts: Texts): PluralGroup | undefined {
  const name = key.replace(FORM, "");
  const forms = [`${name}_one`, name, `${name}_other`].filter((form) => typeof texts[form] === "string");
  // Beside both forms, the key without an ending is another text.
  if (forms.length < 2 || (forms.length > 2 && key === name)) return undefined;
  return { name, singular: forms[0]!, general: forms.at(-1)! };
}

const rules = new Map<string, Intl.PluralRules>();

export function pluralRules(language: string, type: "cardinal" | "ordinal" = "cardinal"): Intl.PluralRules {
  const found = rules.get(language + type) ?? new Intl.PluralRules(language, { type });
  rules.set(language + type, found);
  return found;
}

/** The singular also counts other numbers in some languages, such as 0 in French and 21 in Russian. */
export const countedInSingular = (language: string): number[] =>
  [0, 21].filter((number) => pluralRules(language).select(number) === "one");

/**
 * A language's catalogue, with English where it has no text yet. The forms of one text come from one language, and
 * one that is missing reads as the general form.
 */
export function fillGaps(own: Texts, english: Texts, language: string): Texts {
  const texts: Texts = {};
  const done = new Set<string>();
  for (const key of new Set([...Object.keys(english), ...Object.keys(own)])) {
    const text = own[key] ?? english[key]!;
    const group = pluralGroup(key, english) ?? pluralGroup(key, own);
    if (typeof text === "object")
      texts[key] = fillGaps((own[key] ?? {}) as Texts, (english[key] ?? {}) as Texts, language);
    else if (!group) texts[key] = text;
    else if (!done.has(group.name)) Object.assign(texts, formsOf(group, own, english, language));
    if (group) done.add(group.name);
  }
  return texts;
}

function formsOf({ name, singular, general }: PluralGroup, own: Texts, english: Texts, language: string): Texts {
  const isOwn = `${name}_other` in own || general in own;
  const source = isOwn ? own : english;
  const forms = Object.fromEntries(
    Object.entries(source).filter(
      ([key]) => [singular, general].includes(key) || (key !== name && key.replace(FORM, "") === name),
    ),
  );
  const text = forms[`${name}_other`] ?? forms[general]!;
  // An English "1 hour" must not stand for 21 of them.
  if (!isOwn && !String(forms[singular]).includes("{{count}}") && countedInSingular(language).length)
    forms[singular] = text;
  const type = name.endsWith("_ordinal") ? "ordinal" : "cardinal";
  for (const form of pluralRules(language, type).resolvedOptions().pluralCategories)
    if (form !== "one" || singular !== name) forms[`${name}_${form}`] ??= text;
  return forms;
}
