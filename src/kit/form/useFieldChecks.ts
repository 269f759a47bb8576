/*
 * Drawn fields add their checks to one Set per form, and messagesFor runs them over the values
 * into a flat map by field name.
 */
import { getIn } from "formik";
import { useState } from "react";
import type { FieldCheck, FormExtras, Messages } from "./useForm";

function createFieldChecks() {
  const checks = new Set<{ name: string; check: FieldCheck<never> }>();

  const addCheck: FormExtras["addCheck"] = (name, check) => {
    // A new object per call, so that fields sharing a name and check each withdraw only their own.
    const entry = { name, check };
    checks.add(entry);
    return () => void checks.delete(entry);
  };

  function messagesFor(values: object): Messages {
    const messages: Messages = {};
    for (const { name, check } of checks) {
      const message = check(getIn(values, name) as never);
      if (message) messages[name] ??= message;
    }
    return messages;
  }

  const drawnFields = () => Array.from(checks, ({ name }) => name);

  return { addCheck, messagesFor, drawnFields };
}

/** The checks that a form's fields bring with them while they are drawn. */
export const useFieldChecks = () => useState(createFieldChecks)[0];
