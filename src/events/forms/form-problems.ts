/*
 * Goes through a form's questions from top to bottom and lists what has to be mended, in that
 * order, with the path of the value to blame. `check` is run on each question and, right after a
 * repeat section, on those inside it; its calls share `problems` and `earlier`. Because `earlier`
 * fills up along the way, a rule can find just the questions above its own.
 */
import {
  hasPlainAnswer,
  isChoice,
  isKnown,
  PREFILL_SOURCES,
  PREFILL_TYPES,
  REPEAT_RANGE,
  REPEATABLE_TYPES,
  VALUE_OPERATORS,
} from "./questions";
import type { FormQuestion, VisibilityRule } from "./questions";

interface FormProblem {
  /** The key of its text below "problems". */
  code: string;
  /** Of the question, or of the repeat section that holds it. */
  index: number;
  /** The value to mend, by its name in the editor's form. */
  field: string;
}

export function findFormProblems(questions: FormQuestion[]): FormProblem[] {
  const problems: FormProblem[] = [];
  const earlier = new Map<string, FormQuestion>();
  const subQuestionsOf = ({ settings, fields }: FormQuestion) => (settings.repeat && fields) || [];
  // Collected before the pass, so that a rule on a section's question is recognised even if the
  // section comes further down.
  const repeated = new Set(questions.flatMap(subQuestionsOf).map(({ name }) => name));

  function lacksAnswer({ operator, value }: VisibilityRule, source: FormQuestion): boolean {
    // With "a" as the only option, a rule that waits for "removed" can't be met.
    const isGone = isChoice(source) && !source.options?.some((option) => option.value === value);
    return VALUE_OPERATORS.includes(operator) && (!value.trim() || isGone);
  }

  function check(question: FormQuestion, index: number, at: string, isRepeated: boolean) {
    const report = (code: string, field: string) => problems.push({ code, index, field: `${at}.${field}` });
    const { type, label, options = [], settings } = question;
    const { repeat, prefill, rules = [], amount = "", currency = "", min, max } = settings;

    if (type !== "paragraph" && !label.trim()) report("noLabel", "label");
    const times = repeat?.max ?? 0;
    if (repeat && type !== "heading") report("repeatNotHeading", "label");
    else if (repeat && (times < REPEAT_RANGE.min || times > REPEAT_RANGE.max))
      report("repeatRange", "settings.repeat.max");
    // A type that isn't known here, as from a newer server, is spared the checks that depend on
    // the type lists.
    const isOurs = isKnown(question);
    if (isOurs && isRepeated && !REPEATABLE_TYPES.includes(type)) report("repeatType", "label");
    if (isOurs && prefill && (isRepeated || !PREFILL_SOURCES.includes(prefill) || !PREFILL_TYPES.includes(type)))
      report("prefillType", "settings.prefill");
    for (const [place, rule] of rules.entries()) {
      const source = earlier.get(rule.field);
      // Has to come first: a section's questions enter `earlier` too and would pass as sources.
      if (repeated.has(rule.field)) report("ruleRepeat", `settings.rules.${place}.field`);
      else if (!source) report("ruleAbove", `settings.rules.${place}.field`);
      else if (lacksAnswer(rule, source)) report("ruleAnswer", `settings.rules.${place}.value`);
    }
    if (isChoice(question) && !options.some(({ name }) => name.trim())) report("noOptions", "options");
    if (type === "fee_acknowledgement") {
      // Blank is tested by itself, because `Number("")` is 0, and 0 is a valid fee.
      if (!amount.trim() || !Number.isFinite(Number(amount)) || Number(amount) < 0)
        report("feeAmount", "settings.amount");
      if (!/^[A-Z]{3}$/.test(currency)) report("feeCurrency", "settings.currency");
    }
    if (type === "number" && (min ?? -Infinity) > (max ?? Infinity)) report("numberRange", "settings.min");
    // Comes last, so that a question can't be the source of its own rule.
    if (hasPlainAnswer(question)) earlier.set(question.name, question);
  }

  for (const [index, question] of questions.entries()) {
    check(question, index, `fields.${index}`, false);
    for (const [place, sub] of subQuestionsOf(question).entries())
      check(sub, index, `fields.${index}.fields.${place}`, true);
  }
  return problems;
}
