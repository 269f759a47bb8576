import { flag, list, number, optional, record, text, whereSent, type Infer } from "@/kernel/api/record";
import { slugify } from "@/kit/values/slug";

const Option = record({ ...whereSent({ id: text }), name: text, value: text }, { keepsOthers: true });
export type FormOption = Infer<typeof Option>;

const Rule = record({ field: text, operator: text, value: text });
export type VisibilityRule = Infer<typeof Rule>;

const Settings = record(
  whereSent({
    prefill: text,
    repeat: record({ max: optional(number), addLabel: text }),
    amount: text,
    currency: text,
    min: optional(number),
    max: optional(number),
    rules: list(Rule),
  }),
  { keepsOthers: true },
);

const SubQuestion = record(
  {
    label: text,
    type: text,
    /** The key of its answer. */
    name: text,
    defaultValue: text,
    order: number,
    settings: Settings,
    /** It can't be changed or removed. */
    disabled: flag,
    required: flag,
    description: text,
    ...whereSent({
      options: list(Option),
      /** In a form's values: the `name`, by which it is found among a colleague's changes. */
      key: text,
    }),
  },
  { keepsOthers: true },
);
export const FormQuestion = record(
  { ...SubQuestion.fields, ...whereSent({ fields: list(SubQuestion) }) },
  { keepsOthers: true },
);
export type FormQuestion = Infer<typeof FormQuestion>;

/** What can be added. "repeat" is a heading with the setting `repeat` and questions of its own. */
export const TYPE_GROUPS = {
  text: ["text", "textarea", "email", "number"],
  choice: ["select", "radio", "select_multi", "fee_acknowledgement"],
  files: ["file", "signature"],
  layout: ["heading", "paragraph", "repeat"],
};
const CHOICE_TYPES = ["select", "radio", "select_multi"];
export const REPEATABLE_TYPES = [...TYPE_GROUPS.text, ...CHOICE_TYPES];
export const PREFILL_TYPES = ["text", "email"];
export const PREFILL_SOURCES = ["first_name", "last_name", "full_name", "email", "phone"];
export const VALUE_OPERATORS = ["is", "is_not", "includes"];
export const OPERATORS = [...VALUE_OPERATORS, "answered", "not_answered"];
export const REPEAT_RANGE = { min: 1, max: 20 };

export const kindOf = ({ type, settings }: FormQuestion) => (type === "heading" && settings.repeat ? "repeat" : type);
export const isChoice = ({ type }: FormQuestion) => CHOICE_TYPES.includes(type);
/** A newer server may have further types, whose rules and options are its own. */
export const isKnown = ({ type }: FormQuestion) => Object.values(TYPE_GROUPS).flat().includes(type);
export const isAnswerable = ({ type }: FormQuestion) => !TYPE_GROUPS.layout.includes(type);
/** Its answer is one text, which a rule, a filter or the workspace can use. */
export const hasPlainAnswer = (question: FormQuestion) =>
  isAnswerable(question) && !!question.name && !TYPE_GROUPS.files.includes(question.type);

const BLANK = {
  label: "",
  defaultValue: "",
  order: 1,
  settings: {},
  disabled: false,
  required: false,
  description: "",
};

export const emailQuestion = (label: string): FormQuestion => ({
  ...BLANK,
  label,
  type: "email",
  name: "email",
  disabled: true,
  required: true,
});

const randomPart = () => Math.random().toString(36).slice(2, 10);

/** Its name is never one that a removed question had, whose answers it would inherit. */
export function newQuestion(kind: string, currency: string): FormQuestion {
  const name = `question_${randomPart()}`;
  const question = { ...BLANK, type: kind, name, key: name };
  if (kind === "repeat")
    return {
      ...question,
      type: "heading",
      settings: { repeat: { max: 5, addLabel: "" } },
      fields: [newQuestion("text", currency)],
    };
  if (kind === "fee_acknowledgement") return { ...question, required: true, settings: { amount: "", currency } };
  return CHOICE_TYPES.includes(kind) ? { ...question, options: [{ name: "", value: "" }] } : question;
}

/** The types that a question can change to: those whose answers are stored alike. */
export const kindredTypes = ({ type }: FormQuestion): string[] =>
  [TYPE_GROUPS.text, CHOICE_TYPES].find((types) => types.includes(type)) ?? [];

/** Without the settings that only its former type had. */
export function withType(question: FormQuestion, type: string): FormQuestion {
  const { min: _min, max: _max, prefill, ...settings } = question.settings;
  return { ...question, type, settings: { ...settings, ...(prefill && PREFILL_TYPES.includes(type) && { prefill }) } };
}

/** Their places in the list say their order. A number beside it would make each a changed one after a colleague's move. */
export const asRows = (questions: FormQuestion[]): FormQuestion[] =>
  questions.map((each) => ({
    ...each,
    order: BLANK.order,
    key: each.name,
    ...(each.fields && { fields: asRows(each.fields) }),
  }));

export const renumbered = (questions: FormQuestion[]): FormQuestion[] =>
  questions.map((question, index) => ({ ...question, order: index + 1 }));

/** A value made of a name has no hyphen. */
const ADDED = "option-";
const keepsValue = ({ id, value }: FormOption) => !!id || value.startsWith(ADDED);

/** Beside saved options its value is never one that a removed option had, whose answers it would inherit. */
export const withNewOption = (options: FormOption[]): FormOption[] => [
  ...options,
  { name: "", value: options.some(keepsValue) ? `${ADDED}${randomPart()}` : "" },
];

/** A saved option keeps its value, which answers hold; in a new question it follows the name. */
export function withRenamedOption(options: FormOption[], index: number, name: string): FormOption[] {
  const option = options[index]!;
  if (keepsValue(option)) return options.with(index, { ...option, name });
  const wish = slugify(name, "_") || String(index + 1);
  let value = wish;
  for (let count = 2; options.some((other) => other !== option && other.value === value); count++)
    value = `${wish}_${count}`;
  return options.with(index, { name, value });
}

/** The question with other options. Its default answer follows a renamed option, and goes with a removed one. */
export function withOptions(question: FormQuestion, options: FormOption[]): FormQuestion {
  const { options: before = [], defaultValue } = question;
  const isDefault = ({ value }: FormOption) => !!value && value === defaultValue;
  const chosen = before.length === options.length ? options[before.findIndex(isDefault)] : options.find(isDefault);
  return { ...question, options, defaultValue: chosen?.name.trim() ? chosen.value : "" };
}

/** The rules that look for an option go on doing so when its value has changed. */
export function followingOptions(
  questions: FormQuestion[],
  before: FormQuestion,
  options: FormOption[],
): FormQuestion[] {
  if (before.options?.length !== options.length) return questions;
  const follow = (rule: VisibilityRule) => {
    const option = options[before.options!.findIndex(({ value }) => value && value === rule.value)];
    return rule.field === before.name && option ? { ...rule, value: option.value } : rule;
  };
  return questions.map((each) =>
    each.settings.rules ? { ...each, settings: { ...each.settings, rules: each.settings.rules.map(follow) } } : each,
  );
}
