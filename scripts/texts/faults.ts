import { countedInSingular, pluralGroup, pluralRules, type PluralGroup, type Texts } from "../../src/i18n/fill-gaps.ts";
import { termsIn } from "./glossary.ts";

/** All texts of a catalogue by their whole keys, such as "wizard.title". */
export type FlatTexts = Record<string, string>;

export const flatten = (texts: Texts, prefix = ""): FlatTexts =>
  Object.assign(
    {},
    ...Object.entries(texts).map(([key, text]) =>
      typeof text === "object" ? flatten(text, `${prefix + key}.`) : { [prefix + key]: text },
    ),
  ) as FlatTexts;

export function unflatten(texts: FlatTexts): Texts {
  const whole: Texts = {};
  for (const [path, text] of Object.entries(texts)) {
    const sections = path.split(".");
    const key = sections.pop()!;
    let section = whole;
    for (const name of sections) section = (section[name] ??= {}) as Texts;
    section[key] = text;
  }
  return whole;
}

const ORDER = ["zero", "one", "two", "few", "many", "other"];

const formsOf = new Map<string, string[]>();

/** The forms that a language needs to count to 200. A form for whole millions reads as the general one. */
function neededForms(language: string, group: string): string[] {
  const type = group.endsWith("_ordinal") ? "ordinal" : "cardinal";
  const known = formsOf.get(language + type);
  if (known) return known;
  const rules = pluralRules(language, type);
  const forms = new Set<string>(Array.from({ length: 200 }, (_, number) => rules.select(number)));
  const needed = ORDER.filter((form) => form === "other" || forms.has(form));
  formsOf.set(language + type, needed);
  return needed;
}

/** The texts that a language needs, each with the English that it says. */
export function neededTexts(english: FlatTexts, language: string): FlatTexts {
  // American English holds only what it says differently.
  if (language === "en-US")
    return Object.fromEntries(Object.entries(english).filter(([, text]) => termsIn(text, language).length));
  const needed: FlatTexts = {};
  for (const [key, text] of Object.entries(english)) {
    const group = pluralGroup(key, english);
    const forms = group ? neededForms(language, group.name) : [];
    // Any language may say that there is none in words of its own.
    if (!group || key === group.name || key === `${group.name}_zero`) needed[key] = text;
    else if (group.general === group.name) {
      if (forms.includes("one")) needed[key] = text;
    } else
      for (const form of forms)
        if (form !== "one" || group.singular !== group.name)
          needed[`${group.name}_${form}`] = english[`${group.name}_${form}`] ?? english[group.general]!;
  }
  return needed;
}

const COUNT = "{{count}}";
const FORMATTED_COUNT = "{{formatted}}";

const marksIn = (text: string) => ({
  placeholders: [...new Set(Array.from(text.matchAll(/\{\{\s*(\w+).*?\}\}/g), ([, name]) => `{{${name}}}`))],
  "single braces": text.replaceAll(/\{\{.*?\}\}/g, "").match(/\{\w.*?\}/g) ?? [],
  tags: text.match(/<\/?\w.*?>/g) ?? [],
  "line breaks": text.match(/\n/g) ?? [],
  "spaces at the ends": text.match(/^ | $/g) ?? [],
});

/** A language may also have forms where English says every number in one way. */
function groupOf(key: string, english: FlatTexts): PluralGroup | undefined {
  const name = key.replace(/_(one|few|many|other)$/, "");
  const isOwnForm = !(key in english) && english[name]?.includes(COUNT);
  return pluralGroup(key, english) ?? (isOwnForm ? { name, singular: name, general: name } : undefined);
}

/** What is wrong with a translation, if anything is. */
export function faultOf(key: string, text: string, english: FlatTexts, language: string): string | undefined {
  if (!text.trim()) return "is empty";
  const group = groupOf(key, english);
  if (!group && !(key in english)) return "has no English text";
  const isSingular = !!group && [`${group.name}_one`, group.singular].includes(key);
  const isAsked = neededForms(language, "").includes("one");
  const original = group ? english[isSingular && isAsked ? group.singular : group.general]! : english[key]!;
  const [here, there] = [marksIn(text), marksIn(original)];

  if (group && isSingular && !text.includes(COUNT) && english[group.general]!.includes(COUNT)) {
    const others = countedInSingular(language);
    if (others.includes(21) || (others.length && /\b1\b/.test(text)))
      return `needs ${COUNT}: it also counts ${others.join(", ")}`;
  }
  // The number may be said in words in some forms, and stand in any.
  if (group)
    for (const marks of [here, there])
      marks.placeholders = marks.placeholders.filter((name) => ![COUNT, FORMATTED_COUNT].includes(name));
  // Japanese sets no spaces between words.
  if (language === "ja") here["spaces at the ends"] = there["spaces at the ends"];

  if (language === "fr" && /« | [:;?!»]/.test(text)) return "needs a no-break blank beside « » : ; ? !";

  for (const kind of Object.keys(here) as (keyof typeof here)[]) {
    const [mine, theirs] = [here[kind], there[kind]].map((marks) => JSON.stringify(marks.toSorted()));
    if (mine !== theirs) return `has other ${kind} than English: ${mine}, not ${theirs}`;
  }
  return undefined;
}

/** Compares a language's catalogue with the English one. */
export function findFaults(own: FlatTexts, english: FlatTexts, language: string) {
  const isMissing = (key: string) => !(key in own) && !(`${key}_other` in own);
  const isExtra = (key: string) => !(key in english) && !groupOf(key, english);
  return {
    /** The keys without a text. */
    missing: Object.keys(neededTexts(english, language)).filter(isMissing),
    /** The keys that English no longer has, which nobody reads. */
    extra: Object.keys(own).filter(isExtra),
    /** What is wrong with which text. */
    wrong: Object.entries(own).flatMap(([key, text]) => {
      const fault = !isExtra(key) && faultOf(key, text, english, language);
      return fault ? [`${key} ${fault}`] : [];
    }),
  };
}
