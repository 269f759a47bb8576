/*
 * Edits whether an event offers fixed quotas and with which counts. The loaded settings become
 * form values, with counts as strings for the checkboxes. On saving, the settings are read afresh,
 * the user's changes are combined with them, and the whole record is posted back, so fields that
 * the form doesn't show are kept.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { queryClient } from "@/kernel/cache/query-client";
import type { Event } from "@/kernel/events/event";
import { Form } from "@/kernel/form/Form";
import { layOver } from "@/kernel/form/form-values";
import { SaveBar } from "@/kernel/form/SaveBar";
import { CheckboxGroupField, ToggleField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { FIXED_QUOTA_COUNTS, fixedQuotaPath, fixedQuotaQuery, type FixedQuotaSettings } from "./event-payment-service";
import { useBrandWrite } from "../../requests/useBrandWrite";

/**
 * Used for the loaded record and for the fresh one at saving, so both have the form's shape and
 * can be compared. Quotas [3, 12] become counts ["3", "12"].
 */
const valuesOf = ({ enabled, quotas }: FixedQuotaSettings) => ({ enabled, counts: quotas.map(String) });

export function FixedQuotaSection({ event: { id: eventId, owner } }: { event: Event }) {
  const { t } = useTranslation("events", { keyPrefix: "fixedQuota" });
  const settings = useQuery(fixedQuotaQuery(eventId));
  const save = useBrandWrite({
    brandId: owner.id,
    // Takes the edited values and those the form counts as saved, because both are needed to tell
    // the user's changes from what has changed on the server meanwhile.
    async write({ values, saved }: Record<"values" | "saved", ReturnType<typeof valuesOf>>, attempt) {
      // A `staleTime` of 0 forces a request even when the cache holds the settings. If this read
      // fails, the write rejects before anything is posted.
      const now = await queryClient.fetchQuery({ ...fixedQuotaQuery(eventId), staleTime: 0 });
      const { enabled, counts } = layOver(valuesOf(now), saved, values);
      // The numeric comparison matters, since sorting without one compares as text and would put
      // 12 before 3. Ticking 12 and then 3 gives ["12", "3"], which is sent as [3, 12].
      const quotas = counts.map(Number).toSorted((a, b) => a - b);
      // The record's own type and id are no settings.
      const body = { ...now, type: undefined, id: undefined, enabled, quotas };
      return apiClient.post(fixedQuotaPath(eventId), body, attempt);
    },
    refreshes: { path: fixedQuotaPath(eventId) },
    success: t("saved"),
    failure: t("failedToUpdateSettings"),
  });

  return (
    <LoadState of={settings} failedTitle={t("failedToLoadSettings")}>
      {(data) => (
        <Form
          aria-label={t("title")}
          initialValues={valuesOf(data)}
          draftPlace={fixedQuotaPath(eventId)}
          onSubmit={(values, { saved }) => save({ values, saved })}
        >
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
