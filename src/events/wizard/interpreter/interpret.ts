/*
 * Routes a message by whether the state already holds a template id. Without one, a picked
 * template gets a first reading, or the outcome asks for a template. With one, the message is
 * tried as a reset, then as a switch, and otherwise read as a follow-up, so a reset wins over a
 * switch.
 */
import { findEventTemplate } from "../templates/catalogue";
import { readFirstDescription } from "./first-description";
import { readFollowUp } from "./follow-up";
import type { Interpretation, InterpreterContext, InterpreterState } from "./interpretation";
import { normalise } from "./normalise";
import { pickTemplate } from "./pick-template";
import { isNegated, mentionsAny } from "./text";
import { hasVerb, RESET_PHRASES, SWITCH_PHRASES } from "./words";

/** Reads one message about an event against the wizard's current template. */
export function interpretEventDescription(
  state: InterpreterState,
  message: string,
  context: InterpreterContext,
): Interpretation {
  const text = normalise(message);
  const communityTemplates = context.communityTemplates ?? [];
  const picked = pickTemplate(text, context.brandKeywords ?? {}, communityTemplates);
  if (state.templateId === null) {
    if (!picked) return { state, outcome: { kind: "need_template" }, notUnderstood: [] };
    return readFirstDescription(picked, message, context);
  }

  const template = findEventTemplate(state.templateId, communityTemplates);
  // One phrase reported as negated blocks the reset, even if the text mentions another.
  const asksForReset = mentionsAny(text, RESET_PHRASES) && !RESET_PHRASES.some((phrase) => isNegated(text, phrase));
  if (!template || asksForReset) {
    // Leaving out `edits` drops earlier row edits along with the answers.
    return { state: { templateId: null, answers: {} }, outcome: { kind: "reset" }, notUnderstood: [] };
  }
  // Words about rows ("rename General to Festival pass instead") don't ask for another event.
  const asksToSwitch = mentionsAny(text, SWITCH_PHRASES) && !hasVerb(text);
  // Picking the current template again falls through to the follow-up, which still receives the
  // existing state.
  if (asksToSwitch && picked && picked.id !== template.id) {
    return readFirstDescription(picked, message, context, "switched");
  }
  return readFollowUp(template, state, message, context);
}
