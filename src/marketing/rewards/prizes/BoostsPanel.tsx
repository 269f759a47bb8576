/*
 * Lists the boosts of an event or brand, periods in which chosen metrics count with a multiplier,
 * and lets the user create, edit and delete them. The panel reads boosts and metrics through two
 * queries and words each boost as a sentence. Its `editing` state opens the dialog, which works on
 * a draft with times in field form and converts them back to stamps when saving. Both writes
 * refresh the root rewards path, so the other rewards data of the scope is refreshed along with
 * the list.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { asListed } from "@/kernel/form/as-listed";
import { changesOf } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { FieldRow } from "@/kit/form/Field";
import { DateField, MultiSelectField, NumberField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { capitalised } from "@/kit/values/capitalised";
import { prizeAnchors } from "@/kit/walkthrough/definitions/marketing";
import { rewardsPath, showStamp, toFieldTime, toStamp, type PrizeScope } from "../prize-scope";
import { boostsQuery, metricLabel, metricOption, overviewQuery } from "../prize-service";
import type { PrizeBoost, PrizeMetric } from "../prize-service";

/**
 * Shared by the number field, its step check, the plus and minus buttons and `bounded`, so a
 * changed limit applies to them together.
 */
const MULTIPLIER = { min: 1.5, max: 10, step: 0.5 };

export function BoostsPanel({ scope }: { scope: PrizeScope }) {
  const { t } = useTranslation("prizes");
  const format = useFormat();
  const boosts = useQuery(boostsQuery(scope));
  // The same query as the prizes overview. The metrics supply the labels in the table and the
  // choices in the dialog.
  const metrics = useQuery(overviewQuery(scope)).data?.metrics ?? [];
  // Three states: undefined keeps the dialog closed, null opens it for a new boost, and a boost
  // opens it for editing. Testing for truthiness would lose the second.
  const [editing, setEditing] = useState<PrizeBoost | null>();
  // Deleting starts from the row menu with `remove.start`, and the question is asked in
  // `remove.dialog`, which must stay rendered in the panel for that to work.
  const remove = useWrite({
    write: ({ id }: PrizeBoost) => apiClient.delete(rewardsPath(scope, "boosts", id)),
    refreshes: { path: rewardsPath(scope) },
    success: t("toast.boostDeleted"),
    failure: t("toast.boostDeleteFailed"),
    confirm: {
      title: t("confirm.deleteBoostTitle"),
      message: t("confirm.deleteBoostMessage"),
      confirmLabel: t("actions.delete"),
      tone: "danger",
    },
  });

  function sentenceOf(boost: PrizeBoost): string {
    // Filtering the metrics, rather than mapping the boost's keys, gives the labels in the
    // overview's order and skips keys it doesn't know. If no label results, the sentence uses the
    // text for "everything".
    const labels = metrics.filter(({ key }) => boost.metrics.includes(key)).map((metric) => metricLabel(metric, t));
    return t("boosts.sentence", {
      metric: capitalised(format.and(labels)) || t("boosts.everything"),
      multiplier: format.number(boost.multiplier),
      from: showStamp(scope, boost.startsAt, format),
      until: showStamp(scope, boost.endsAt, format),
    });
  }

  // The dialog is mounted only while `editing` is set, so each opening starts with fresh state.
  // Closing sets undefined, not null, which would open an empty form.
  return (
    <Card
      title={t("panel.boosts")}
      data-walkthrough={prizeAnchors.boosts}
      rightAction={
        <Button startIcon={<Icon name="plus" />} onClick={() => setEditing(null)}>
          {t("boosts.create")}
        </Button>
      }
    >
      <LoadState
        of={boosts}
        failedTitle={t("error.boostsTitle")}
        empty={
          <EmptyState iconName="sparkle" title={t("empty.boostsTitle")} description={t("empty.boostsDescription")} />
        }
      >
        {(rows) => (
          <DataTable
            aria-label={t("panel.boosts")}
            minWidth={640}
            data={rows}
            getRowId={({ id }) => id}
            columns={[
              { key: "name", title: t("boosts.columns.name"), render: ({ name }) => name || t("boosts.untitled") },
              { key: "what", title: t("boosts.columns.what"), width: "3fr", isMobileSummary: true, render: sentenceOf },
            ]}
            rowMenu={(boost) => [
              { label: t("actions.edit"), onClick: () => setEditing(boost) },
              { label: t("actions.delete"), variant: "danger", onClick: () => remove.start(boost) },
            ]}
          />
        )}
      </LoadState>
      {editing !== undefined && (
        <BoostDialog scope={scope} boost={editing} metrics={metrics} onClose={() => setEditing(undefined)} />
      )}
      {remove.dialog}
    </Card>
  );
}

/**
 * Has the fields of a boost, but here startsAt and endsAt hold field times from toFieldTime, not
 * the server's stamps. They must pass through toStamp before they are sent.
 */
type BoostDraft = Omit<PrizeBoost, "id">;

interface BoostDialogProps {
  scope: PrizeScope;
  /** Null for a new one. */
  boost: PrizeBoost | null;
  /**
   * The unfiltered list; the dialog itself narrows it to those that can be boosted.
   */
  metrics: PrizeMetric[];
  onClose: () => void;
}

/**
 * Pulls a value into the allowed range: 0.5 becomes 1.5, 11 becomes 10, and 3 stays 3.
 */
const bounded = (multiplier: number) => Math.min(Math.max(multiplier, MULTIPLIER.min), MULTIPLIER.max);

/**
 * Comparing the bounded value with the original tests the range: 12 is bounded to 10 and fails.
 * NaN fails as well, since it never equals itself. Whether the value fits the step is left to the
 * field's own check.
 */
const isComplete = ({ name, metrics, multiplier, startsAt, endsAt }: BoostDraft) =>
  !!(name.trim() && metrics.length && startsAt && endsAt) && bounded(multiplier) === multiplier;

function BoostDialog({ scope, boost, metrics, onClose }: BoostDialogProps) {
  const { t } = useTranslation("prizes");
  // Computed before valuesOf is used, because a new boost takes its first metric from here.
  const options = metrics.filter(({ supportsBoost }) => supportsBoost).map((metric) => metricOption(metric, t));
  // Without a timezone in the scope this is undefined, and the date fields show no hint.
  const zone = scope.timezone && t("dialog.timeZone", { zone: scope.timezone });
  const path = rewardsPath(scope, "boosts");
  // Takes the two times out of the draft so that they are sent only as starts_at and ends_at. The
  // same function shapes new boosts and both sides of the comparison when editing.
  const toBody = ({ startsAt, endsAt, ...draft }: BoostDraft) => ({
    ...draft,
    name: draft.name.trim(),
    starts_at: toStamp(scope, startsAt),
    ends_at: toStamp(scope, endsAt),
  });
  const save = useWrite({
    async write({ values, saved }: Record<"values" | "saved", BoostDraft>, attempt) {
      // A new boost is posted whole. `attempt` is handed on in both kinds of request.
      if (!boost) return apiClient.post(path, toBody(values), attempt);
      // Compares request bodies rather than drafts, so a space added after the name, which toBody
      // trims, isn't a change.
      const changes = changesOf(toBody(saved), toBody(values));
      // Raising the multiplier from 2 to 2.5 sends that field alone. With no change there is no
      // request, and the write still ends normally with undefined.
      return Object.keys(changes).length ? apiClient.patch(`${path}/${boost.id}`, changes, attempt) : undefined;
    },
    refreshes: { path: rewardsPath(scope) },
    success: boost ? t("toast.boostUpdated") : t("toast.boostCreated"),
    failure: t("toast.boostSaveFailed"),
  });
  // Used for the initial values and, through `now`, for the boost as currently listed, so the two
  // can be compared in the same form. A new boost starts with the first available metric, a
  // multiplier of 2 and empty times, which keeps submitting disabled until they are filled in.
  const valuesOf = (saved: PrizeBoost | null): BoostDraft => ({
    name: saved?.name ?? "",
    metrics: saved?.metrics ?? options.slice(0, 1).map(({ value }) => value),
    multiplier: saved?.multiplier ?? 2,
    startsAt: toFieldTime(scope, saved?.startsAt ?? ""),
    endsAt: toFieldTime(scope, saved?.endsAt ?? ""),
  });

  // The metric field drops keys that aren't among the options, so a saved metric that can no
  // longer be boosted goes at the next change. Leaving the multiplier empty sets it to 1.5. The
  // buttons count an unreadable value as 0 and then bound the result: plus on an empty field gives
  // 0.5, raised to 1.5, and plus at 10 stays at 10. The step check accepts 2.5 and rejects 1.7.
  // The draft place is tied to the boost's id and is null for a new one.
  return (
    <FormDialog
      title={boost ? t("boosts.editTitle") : t("boosts.newTitle")}
      submitLabel={boost ? t("actions.saveChanges") : t("boosts.create")}
      draftPlace={boost && `boost/${boost.id}`}
      initialValues={valuesOf(boost)}
      now={asListed(boostsQuery(scope), boost, valuesOf)}
      isSubmitDisabled={(draft) => !isComplete(draft)}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
    >
      {({ values, patch }) => (
        <>
          <TextField
            name="name"
            label={t("boosts.nameLabel")}
            hint={t("boosts.nameHint")}
            placeholder={t("boosts.namePlaceholder")}
            required
            isFirst
          />
          <MultiSelectField
            name="metrics"
            label={t("boosts.metricLabel")}
            placeholder={t("boosts.metricPlaceholder")}
            options={options}
            onChange={(keys) => patch({ metrics: keys.filter((key) => options.some(({ value }) => value === key)) })}
            required
          />
          <div className="tw:flex tw:items-start tw:gap-2">
            <NumberField
              name="multiplier"
              className="tw:grow"
              label={t("boosts.multiplierLabel")}
              hint={t("boosts.multiplierHint")}
              decimals={1}
              min={MULTIPLIER.min}
              max={MULTIPLIER.max}
              check={(multiplier) => multiplier % MULTIPLIER.step !== 0 && t("boosts.multiplierStep")}
              onBlur={({ target }) => !target.value.trim() && patch({ multiplier: MULTIPLIER.min })}
            />
            {([-1, 1] as const).map((direction) => (
              <Button
                key={direction}
                variant="tertiary"
                size="icon"
                className="tw:mt-6"
                aria-label={direction > 0 ? t("common:increase") : t("common:decrease")}
                startIcon={<Icon name={direction > 0 ? "plus" : "minus"} />}
                onClick={() =>
                  patch({ multiplier: bounded((Number(values.multiplier) || 0) + direction * MULTIPLIER.step) })
                }
              />
            ))}
          </div>
          <FieldRow>
            <DateField withTime name="startsAt" label={t("boosts.startsAt")} hint={zone} required />
            <DateField withTime isEnd name="endsAt" label={t("boosts.endsAt")} hint={zone} required />
          </FieldRow>
        </>
      )}
    </FormDialog>
  );
}
