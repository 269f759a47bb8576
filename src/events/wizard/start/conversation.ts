/*
 * Takes a typed message through the interpreter and returns the next start, with the new choice
 * and a turn that tells what was made of it. The reply names what changed, and the caveats list
 * what was not understood, what was guessed and whether another currency was used. Both are put
 * into words from the interpreter's result after it has settled the new state. Nothing is kept
 * between calls; the caller passes the returned start in again.
 */
import { readFirstDescription } from "../interpreter/first-description";
import { interpretEventDescription } from "../interpreter/interpret";
import type { Interpretation, InterpreterContext, InterpreterState } from "../interpreter/interpretation";
import { namedRows } from "../interpreter/rows";
import { CURRENCY_CODES } from "../interpreter/normalise";
import { applyEventTemplate, type Translate } from "../templates/apply-template";
import { NO_EDITS } from "../templates/edits";
import { EVENT_TEMPLATES, findEventTemplate } from "../templates/catalogue";
import { ON, QUESTION, type EventTemplate } from "../templates/template";
import { optionLabel, optionLabels, questionLabel, templateTitle } from "../templates/template-texts";

/** One message of the organiser's, and what was made of it. */
export interface Turn {
  /**
   * Trimmed, unlike the text that stays in the box.
   */
  message: string;
  /** The template that it left chosen. */
  templateId: string | null;
  reply: string;
  /** What was not understood or could not be taken as written. */
  caveats: string[];
  suggestedStrategyId?: string;
}

/** How the event is being started: the template with its answers and edits, and the talk that shaped them. */
export interface Start {
  choice: InterpreterState;
  /** Typed and not sent yet. */
  message: string;
  turn?: Turn;
}

export const NO_START: Start = { choice: { templateId: null, answers: {} }, message: "" };

/**
 * The option labels are left out because sendMessage builds them itself.
 */
interface ConversationContext extends Omit<InterpreterContext, "optionLabels"> {
  currency: { code: string; symbol: string };
  formatPrice: (amount: string) => string;
  formatList: (items: string[]) => string;
}

/**
 * Reads the typed message and answers it. For a template that was chosen by hand it is the first description. A message
 * that came to nothing stays in the box, to be put another way.
 */
export function sendMessage(start: Start, context: ConversationContext, chosen?: EventTemplate): Start {
  const { t, communityTemplates = [] } = context;
  const message = start.message.trim();
  // Pairs of template id and labels, which become an object below. Should an id occur twice, the
  // later entry wins, so a community template would replace a built-in one.
  const labels = [...EVENT_TEMPLATES, ...communityTemplates].map((each) => [each.id, optionLabels(each, t)]);
  const reader = { ...context, optionLabels: Object.fromEntries(labels) };
  const read = chosen
    ? readFirstDescription(chosen, message, reader)
    : interpretEventDescription(start.choice, message, reader);
  const template = findEventTemplate(read.state.templateId ?? "", communityTemplates);
  // A lost message also gets no caveats, only the reply.
  const isLost = read.outcome.kind === "need_template" || read.outcome.kind === "no_change";
  return {
    choice: read.state,
    message: isLost ? start.message : "",
    turn: {
      message,
      templateId: read.state.templateId,
      reply: replyTo(read, template, context),
      caveats: isLost ? [] : caveatsOf(read, message, context),
      suggestedStrategyId: read.suggestedStrategyId,
    },
  };
}

function replyTo(
  { outcome, state }: Interpretation,
  template: EventTemplate | undefined,
  context: ConversationContext,
) {
  const { t, formatList } = context;
  const key = `wizard.assistant.replies.${outcome.kind}`;
  if (!template) return t(key);
  // Outcomes are told apart by the field they carry: changed rows, changed questions, or neither,
  // which needs no names in its reply.
  if ("changedRowKeys" in outcome) {
    // Applied with the new state, so that rows go by their names after the change. Removed rows
    // have to be among them to be told as "without".
    const rows = namedRows(applyEventTemplate(template, state.answers, t, state.edits));
    const changed = rows.filter((row) => outcome.changedRowKeys.includes(row.key));
    const changes = changed.map(({ name, isRemoved }) => (isRemoved ? without(name, t) : name));
    return t(key, { changes: formatList(changes) });
  }
  if (!("changedQuestionIds" in outcome)) return t(key);
  // A price that was left open is still to be typed.
  const answered = outcome.changedQuestionIds.filter((id) => state.answers[id] !== "");
  // A cleared answer is undefined, not blank, so it passes the filter above and is told as taken
  // away.
  const changes = answered.map((id) => describeAnswer(id, state.answers[id], context));
  const values = { template: templateTitle(template, t), changes: formatList(changes) };
  // If the price left open was the only change, the list is empty and the reply just says that the
  // template was started.
  return t(changes.length > 0 ? key : "wizard.assistant.replies.started", values);
}

const without = (name: string, t: Translate) => t("wizard.assistant.changes.without", { name });
const quoted = (text: string, t: Translate) => t("common:quoted", { text });

/**
 * The missing answer is dealt with first, as the price and capacity texts need a value.
 */
function describeAnswer(id: string, answer: string | undefined, { t, formatPrice }: ConversationContext): string {
  if (answer === undefined) return without(questionLabel(id, t), t);
  if (id === QUESTION.price) return t("wizard.assistant.changes.price", { price: formatPrice(answer) });
  if (id === QUESTION.capacity) return t("wizard.assistant.changes.capacity", { count: Number(answer) });
  return answer === ON ? questionLabel(id, t) : quoted(optionLabel({ id }, { id: answer }, t), t);
}

const hasEdits = ({ overrides, additions } = NO_EDITS) => Object.keys(overrides).length + additions.length > 0;

/**
 * Signs match anywhere, codes only as whole words and in either case. The g flag makes match
 * return all of them rather than just the first.
 */
const CURRENCY_SIGN = new RegExp(`[$£€¥₹]|\\b(?:${CURRENCY_CODES})\\b`, "gi");
/**
 * Turns currency words into signs, so that one pattern finds both. "$$" is how a replacement text
 * writes a single dollar sign.
 */
const withSigns = (message: string) =>
  message
    .replace(/\beuros?\b/gi, "€")
    .replace(/\b(?:dollars?|bucks)\b/gi, "$$")
    .replace(/\b(?:pounds?|quid)\b/gi, "£");

function caveatsOf(read: Interpretation, message: string, context: ConversationContext): string[] {
  const { notUnderstood, outcome, unsaid } = read;
  const { t, currency, formatList } = context;
  // The caveat is left out when this is empty, so formatList has to return an empty text for an
  // empty list.
  const pieces = formatList(notUnderstood.map((piece) => quoted(piece, t)));
  // A template that starts as it is says by itself what to check.
  const isPlainStart =
    "changedQuestionIds" in outcome && outcome.changedQuestionIds.length === 0 && !hasEdits(read.state.edits);
  const guesses = unsaid &&
    !isPlainStart && [
      ...(unsaid.capacity ? [t("wizard.assistant.unsaid.capacity")] : []),
      ...(unsaid.days ? [t("wizard.assistant.unsaid.days")] : []),
      ...(unsaid.quantities ? [t("wizard.assistant.unsaid.quantities")] : []),
      ...(unsaid.prices.length > 0 ? [t("wizard.assistant.unsaid.prices", { names: formatList(unsaid.prices) })] : []),
    ];
  // A symbol may be longer than the sign, as "CA$" contains "$". For a brand in pounds, "15 euros"
  // becomes "15 €", which is neither in "£" nor equal to "GBP" and so counts as other; "15 quid"
  // becomes "15 £" and does not.
  const isOther = (sign: string) => !currency.symbol.includes(sign) && sign.toUpperCase() !== currency.code;
  const isOtherCurrency = withSigns(message).match(CURRENCY_SIGN)?.some(isOther);
  return [
    ...(pieces ? [t("wizard.assistant.notUnderstood", { pieces })] : []),
    ...(guesses && guesses.length > 0 ? [t("wizard.assistant.guessed", { pieces: formatList(guesses) })] : []),
    ...(isOtherCurrency ? [t("wizard.assistant.otherCurrency", { currency: currency.code })] : []),
  ];
}
