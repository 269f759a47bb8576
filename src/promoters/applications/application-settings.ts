// The settings of the apply page: a brand has one set, and each event follows it or has its own.
import { queryOptions } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { listOrNone } from "@/kernel/api/fallback-fields";
import { apiClient } from "@/kernel/api/api-client";
import { readRecord, readText } from "@/kernel/api/loose-values";
import { field, flag, id, number, oneOf, optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { keyOfPath } from "@/kernel/cache/refresh";
import { useWrite, type WriteOptions } from "@/kernel/form/useWrite";
import type { CommissionTenant } from "../commission-paths";
import { applicationFailureText } from "./application-failures";

export const LIMITS = { intro: 1000, customQuestions: 10, label: 200, note: 1000 };

/** The standard questions, and how each is asked unless the settings say otherwise. */
export const STANDARD_QUESTIONS: Record<string, string> = {
  social_profiles: "required",
  audience_size: "optional",
  location: "required",
  phone: "optional",
  experience: "optional",
  promotion_plan: "required",
  expected_sales: "optional",
  company: "hidden",
};

const textOr = (fallback: string) => field((value) => readText(value)?.trim() || fallback);

export const PromoterApplicationSettings = record({
  accepting: flag,
  intro: text,
  questions: field((value) =>
    Object.fromEntries(
      Object.entries(STANDARD_QUESTIONS).map(([key, usual]) => [key, readText(readRecord(value)[key]) || usual]),
    ),
  ),
  customQuestions: listOrNone(record({ key: optional(id), label: text, type: textOr("short_text"), required: flag })),
  notifyMode: textOr("instant"),
  showEarnings: flag,
  source: oneOf("default", "brand", "event"),
  version: number,
  applyUrl: text,
  earnings: optional(record({ text })),
  received_last_7_days: optional(number),
});
export type PromoterApplicationSettings = Infer<typeof PromoterApplicationSettings>;

export function settingsDraftOf(settings: PromoterApplicationSettings) {
  const { accepting, intro, questions, customQuestions, notifyMode, showEarnings, version } = settings;
  return { accepting, intro, questions, customQuestions, notifyMode, showEarnings, version };
}
type SettingsDraft = ReturnType<typeof settingsDraftOf>;

export const settingsPath = ({ scope, id }: CommissionTenant) => `${scope}s/${id}/promoter-application-settings`;

export const applicationSettingsQuery = (tenant: CommissionTenant) =>
  queryOptions({
    queryKey: keyOfPath(settingsPath(tenant)),
    async queryFn({ signal }) {
      const answer = await apiClient.get<unknown>(settingsPath(tenant), { signal });
      const canManage = readRecord(readRecord(answer.data).meta).can_manage !== false;
      return { ...readAnswer(PromoterApplicationSettings, answer), canManage };
    },
    // An event's settings change with its brand's.
    staleTime: 0,
  });

interface SettingsSave {
  draft: SettingsDraft;
  /** What differs from the settings that editing started from. */
  changes: Partial<SettingsDraft>;
}

const buildApplicationSettingsRequest = ({ draft, changes }: SettingsSave, language: string) => ({
  accepting: draft.accepting,
  intro: draft.intro.trim() || null,
  questions: draft.questions,
  custom_questions: draft.customQuestions.map(({ key, label, type, required }) => ({
    key: key || undefined,
    label: label.trim(),
    type,
    required,
  })),
  notify_mode: changes.notifyMode,
  show_earnings: draft.showEarnings,
  expected_version: draft.version,
  language,
});

export function useSaveApplicationSettings(
  tenant: CommissionTenant,
  options: Pick<WriteOptions<SettingsSave, unknown>, "success" | "confirm">,
) {
  const { i18n } = useTranslation();
  return useWrite({
    write: (save: SettingsSave, attempt) =>
      apiClient.put<unknown>(settingsPath(tenant), buildApplicationSettingsRequest(save, i18n.language), attempt),
    refreshes: { path: settingsPath(tenant) },
    failure: applicationFailureText,
    ...options,
  });
}
