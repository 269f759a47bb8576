// Checks what the assistant wants to ask the user.
import { isFilledText, isRecord } from "./outside-value";
import type { QuestionOption, UserQuestion } from "./run-records";

const MOST_OPTIONS = 4;
const GUIDANCE =
  'Pass `options` as an array of 2 to 4 objects, each with a short `label` and, where it helps, a `description`, for example [{"label": "Friday"}, {"label": "Saturday"}].';

interface InvalidQuestion {
  error: string;
  retryable: true;
}

export function parseAskUserQuestionInput(input: unknown): UserQuestion | InvalidQuestion {
  const given = isRecord(input) ? input : {};
  const { header, question, options, multiSelect, allowOtherTextInput } = given;
  if (!isFilledText(header) || !isFilledText(question))
    return invalid("ask_user_question requires non-empty `header` and `question` string fields.");
  if (!Array.isArray(options))
    return invalid(`ask_user_question received \`options\` as ${described(options)}, not an array. ${GUIDANCE}`);
  const kept = options.flatMap(asOption).slice(0, MOST_OPTIONS);
  if (kept.length < 2)
    return invalid(
      `ask_user_question needs at least 2 valid options (each with a non-empty \`label\`) but parsed ${kept.length}. ${GUIDANCE}`,
    );
  return {
    header,
    question,
    options: kept,
    multiSelect: multiSelect === true,
    allowOtherTextInput: allowOtherTextInput !== false,
  };
}

function asOption(option: unknown): QuestionOption[] {
  if (!isRecord(option) || !isFilledText(option.label)) return [];
  const { label, description, value } = option;
  return [{ label, ...(isFilledText(description) && { description }), ...(isFilledText(value) && { value }) }];
}

function invalid(error: string): InvalidQuestion {
  return { error, retryable: true };
}

function described(value: unknown): string {
  if (value === undefined) return "nothing";
  if (value === null) return "null";
  if (typeof value === "string") return `a string ("${value.slice(0, 60)}${value.length > 60 ? "…" : ""}")`;
  return typeof value === "object" ? "an object" : `a ${typeof value}`;
}
