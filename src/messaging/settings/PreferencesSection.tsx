/*
 * Lets a brand edit its quiet hours, weekly marketing limit and planning switch in one form. The
 * loaded settings become the form's initial values, and saving sends a patch with what was
 * changed.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { parse, toSnakeCase } from "@/kernel/api/record";
import { Form } from "@/kernel/form/Form";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, TimeField, ToggleField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { messagingPath, useMessagingSettings } from "../hub/messaging-api";
import { MessagingSettings } from "../hub/messaging-records";

export function PreferencesSection({ brandId }: { brandId: string }) {
  const { t } = useTranslation("messaging", { keyPrefix: "preferences" });
  const settings = useMessagingSettings(brandId);
  // Changing the limit to 3 at version 8 sends `{ weekly_marketing_limit: 3, version: 8 }`. The
  // version is added on submit, whether or not anything else changed. The refresh names the
  // brand's whole messaging path, wider than the settings that were patched.
  const save = useWrite({
    write: (changes: Partial<MessagingSettings>, attempt) =>
      apiClient.patch(messagingPath(brandId, "settings"), toSnakeCase(changes), attempt),
    refreshes: { path: messagingPath(brandId) },
    success: t("saved"),
  });
  // Only equal times are refused: 22:00 to 07:00 passes although it crosses midnight, 22:00 to
  // 22:00 puts an error on the end, and two empty fields pass. A time is required just where one
  // was saved, so a brand without quiet hours can leave them blank.
  return (
    <LoadState of={settings} failedTitle={t("loadFailed")}>
      {(saved) => (
        <Form
          initialValues={saved}
          draftPlace={messagingPath(brandId, "settings")}
          valuesOf={(copy) => parse(MessagingSettings, copy)}
          validate={({ quietHoursStart, quietHoursEnd }) => ({
            quietHoursEnd: quietHoursEnd && quietHoursEnd === quietHoursStart && t("sameTime"),
          })}
          onSubmit={({ version }, { changes }) => save({ ...changes, version })}
        >
          <Card title={t("quietHours")} subtitle={t("quietHoursHint")}>
            <FieldRow>
              <TimeField name="quietHoursStart" label={t("quietFrom")} required={!!saved.quietHoursStart} />
              <TimeField
                name="quietHoursEnd"
                after="quietHoursStart"
                label={t("quietUntil")}
                required={!!saved.quietHoursEnd}
              />
            </FieldRow>
          </Card>
          <Card title={t("marketing")} contentClassName="tw:flex tw:flex-col tw:gap-4">
            <NumberField
              name="weeklyMarketingLimit"
              label={t("weeklyLimit")}
              hint={t("weeklyLimitHint")}
              min={1}
              max={99}
            />
            <ToggleField name="orinPlanningEnabled" label={t("orinPlanning")} hint={t("orinPlanningHint")} />
          </Card>
          <SaveBar />
        </Form>
      )}
    </LoadState>
  );
}
