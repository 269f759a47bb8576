import type { Translate } from "../templates/apply-template";
import type { TemplateEdits } from "../templates/edits";
import type { BrandKeywords } from "../templates/recommend";
import type { EventTemplate, TemplateAnswers } from "../templates/template";
import type { Unsaid } from "./offered-rows";
import type { OptionLabels } from "./questions";

export interface InterpreterState {
  templateId: string | null;
  answers: TemplateAnswers;
  edits?: TemplateEdits;
}

export interface InterpreterContext {
  t: Translate;
  currency?: { code: string };
  brandKeywords?: BrandKeywords;
  communityTemplates?: readonly EventTemplate[];
  /** Per template id. */
  optionLabels?: Readonly<Record<string, OptionLabels>>;
}

type Outcome =
  | { kind: "need_template" | "reset" | "confirm" | "no_change" }
  | { kind: "selected" | "switched"; templateId: string; changedQuestionIds: string[] }
  | { kind: "adjusted"; changedQuestionIds: string[] }
  | { kind: "edited"; changedRowKeys: string[] };

export interface Interpretation {
  state: InterpreterState;
  outcome: Outcome;
  /** The ticket structure that would suit the new capacity better. */
  suggestedStrategyId?: string;
  /** The pieces of the message that said something and changed nothing. */
  notUnderstood: string[];
  /** What a first description left to a guess. */
  unsaid?: Unsaid;
}
