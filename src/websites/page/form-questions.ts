/*
 * Decides which questions a form section asks, either from the built-in lists or from those the
 * user wrote. `questionsOf` is the way in: it settles the mode with `readFormMode`, then takes a
 * list from `BUILT_IN` or has `readOwnQuestions` turn stored rows into complete questions. Stored
 * content is untyped, so each value is checked and given a default instead of being refused.
 */
import type { BlockContent } from "./block-fields";

export const FORM_BLOCK_TYPES = ["contact_form", "rsvp_form", "newsletter_signup"] as const;
export type QuestionType = "text" | "email" | "number" | "textarea" | "select" | "checkbox";

/** "standard" asks the form's built-in questions, "custom" the user's own. */
export const FORM_MODES = ["standard", "private_hire", "custom"] as const;
export type FormMode = (typeof FORM_MODES)[number];

export interface FormQuestion {
  key: string;
  /** Of a built-in question the key below `editor.canvas.form`; its label is the catalogue's. */
  builtIn?: string;
  label: string;
  type: QuestionType;
  required: boolean;
  placeholder: string;
  choices: string[];
}

/**
 * Typed as unknown so that `includes` accepts a stored value of whatever type.
 */
const QUESTION_TYPES: readonly unknown[] = ["text", "email", "number", "textarea", "select", "checkbox"];

/**
 * The label stays empty because a built-in question takes its wording from the catalogue through
 * `builtIn`.
 */
const ask = (builtIn: string, type: QuestionType, required = true): FormQuestion => ({
  key: builtIn,
  builtIn,
  label: "",
  type,
  required,
  placeholder: "",
  choices: [],
});

/**
 * `questionsOf` hands out these lists without copying them, so a caller that changed one would
 * change it for every form.
 */
const BUILT_IN: Record<string, FormQuestion[]> = {
  contact_form: [ask("name", "text"), ask("email", "email"), ask("message", "textarea")],
  rsvp_form: [ask("name", "text"), ask("email", "email"), ask("guests", "number", false)],
  newsletter_signup: [ask("email", "email")],
  private_hire: [
    ask("name", "text"),
    ask("email", "email"),
    ask("phone", "text", false),
    ask("eventType", "text"),
    ask("date", "text"),
    ask("guests", "number"),
    ask("message", "textarea", false),
  ],
};

export const isBuiltIn = (name: string): boolean =>
  Object.values(BUILT_IN).some((questions) => questions.some(({ key }) => key === name));

/**
 * A newsletter sign-up ignores its stored mode; elsewhere an unknown mode counts as "standard".
 */
export const readFormMode = (blockType: string, { mode }: BlockContent): FormMode =>
  blockType === "newsletter_signup" ? "standard" : (FORM_MODES.find((each) => each === mode) ?? "standard");

const readText = (value: unknown) => (typeof value === "string" ? value : "");

/** The user's own questions, as the content keeps them in `fields`. */
export function readOwnQuestions({ fields }: BlockContent): FormQuestion[] {
  // `place` counts skipped rows too: in [null, {}] the second row becomes "question-2". Rows
  // without a key are thus named by position, and moving one renames it.
  return (Array.isArray(fields) ? fields : []).flatMap((row: Record<string, unknown> | null, place) => {
    if (typeof row !== "object" || !row) return [];
    const { key, label, type, required, placeholder, choices } = row;
    return {
      key: readText(key) || `question-${place + 1}`,
      label: readText(label),
      type: QUESTION_TYPES.includes(type) ? (type as QuestionType) : "text",
      required: required === true,
      placeholder: readText(placeholder),
      choices: Array.isArray(choices) ? choices.filter((choice) => typeof choice === "string") : [],
    };
  });
}

/** What a form section asks its visitors. */
export function questionsOf(blockType: string, content: BlockContent): FormQuestion[] {
  const mode = readFormMode(blockType, content);
  if (mode === "custom") return readOwnQuestions(content);
  // Private hire replaces the questions of whichever block has that mode, so an `rsvp_form` then
  // asks all seven. A block type without a list gets the contact form's.
  return BUILT_IN[mode === "private_hire" ? mode : blockType] ?? BUILT_IN.contact_form!;
}
