import type { TFunction } from "i18next";
import { ShownFailure } from "@/kernel/api/failures";

const explained: Record<string, string | undefined> = {
  SecurityError: "passkeys.wrongAddress",
  InvalidStateError: "passkeys.enrol.exists",
};

/** Puts those of the browser's refusals into words that another try would not mend. */
export const explainBrowserFailure =
  (t: TFunction) =>
  (cause: unknown): never => {
    const key = cause instanceof DOMException ? explained[cause.name] : undefined;
    throw key ? new ShownFailure(t(key), { cause }) : cause;
  };
