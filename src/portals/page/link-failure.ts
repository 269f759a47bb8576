import { getI18n } from "react-i18next";
import { failureCode } from "@/kernel/api/failures";
import type { WriteOptions } from "@/kernel/form/useWrite";

/** The words for a change's failures, and those for a link that has closed meanwhile. */
export const linkFailure =
  <Input>(own: WriteOptions<Input, unknown>["failure"]) =>
  (failure: unknown, input: Input) =>
    failureCode(failure)?.startsWith("link_")
      ? getI18n().t("common:linkPages.ended")
      : typeof own === "function"
        ? own(failure, input)
        : own;
