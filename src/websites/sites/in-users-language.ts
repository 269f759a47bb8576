import i18next from "i18next";
import type { ClientOptions } from "@/kernel/api/api-client";
import type { Attempt } from "@/kernel/form/useWrite";

/** A new website is written in the language that its maker reads here, which may not be the browser's. */
export const inUsersLanguage = (attempt: Attempt): ClientOptions => ({
  ...attempt,
  headers: { ...attempt.headers, "Accept-Language": i18next.language },
});
