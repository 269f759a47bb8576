import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { Form } from "@/kernel/form/Form";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { CheckboxGroupField, ToggleField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { FIXED_QUOTA_COUNTS, fixedQuotaPath, fixedQuotaQuery } from "./event-payment-service";

export function FixedQuotaSection({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events", { keyPrefix: "fixedQuota" });
  const settings = useQuery(fixedQuotaQuery(eventId));
  const save = useWrite({
    write({ enabled, counts }: { enabled: boolean; counts: string[] }, attempt) {
      const quotas = counts.map(Number).toSorted((a, b) => a - b);
      // The record's own type and id are no settings.
      const body = { ...settings.data, type: undefined, id: undefined, enabled, quotas };
      return apiClient.post(fixedQuotaPath(eventId), body, attempt);
    },
    refreshes: { path: fixedQuotaPath(eventId) },
    success: t("saved"),
    failure: t("failedToUpdateSettings"),
  });

  return (
    <LoadState of={settings} failedTitle={t("failedToLoadSettings")}>
      {({ enabled, quotas }) => (
        <Form aria-label={t("title")} initialValues={{ enabled, counts: quotas.map(String) }} onSubmit={save}>
          <Card title={t("title")}>
            <ToggleField name="enabled" label={t("enable")} hint={t("enableHint")}>
              <CheckboxGroupField
                name="counts"
                label={t("counts")}
                required={t("countNeeded")}
                options={FIXED_QUOTA_COUNTS.map((months) => ({
                  value: String(months),
                  label: t("months", { months }),
                }))}
              />
            </ToggleField>
          </Card>
          <SaveBar />
        </Form>
      )}
    </LoadState>
  );
}
