/*
 * Creates or edits one prize in a form dialog. A stored prize becomes a draft of field texts, the
 * fields change that draft, and inputOf clears what the choices have hidden before the draft is
 * validated or sent. A new prize is posted whole, an edited one as a patch of its changes.
 * Problems found here and problems the server reports get their texts and fields from the same
 * tables, so both show at the fields in the same way.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { errorItemsOf, failureStatus } from "@/kernel/api/failures";
import { toSnakeCase } from "@/kernel/api/record";
import { asListed } from "@/kernel/form/as-listed";
import { changesOf } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { UploadField } from "@/kernel/form/upload-fields";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxGroupField, DateField, NumberField, RadioField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { ticketTypesQuery } from "@/tickets/inventory-queries";
import { ticketLabel } from "@/tickets/slot-groups";
import { fieldTimeNow, rewardsPath, toFieldTime, toStamp, type PrizeScope } from "../prize-scope";
import { metricOption, overviewQuery, problemText, refusalText, type Prize, type PrizeMetric } from "../prize-service";
import { inputOf, metricOf, PROBLEM_FIELDS, validatePrize, type PrizeInput } from "./prize-rules";

/**
 * The upgrade must stay last: outside an event the type field offers this list without its final
 * entry.
 */
const TYPES = ["physical", "experience", "voucher", "ticket_upgrade"];
const PHASES = ["always", "preregistration", "on_sale"];
const DETAILS = ["address", "phone", "size", "guest_name"];
/**
 * The first entry is what suggestMoment fills in for an event that has no preset yet. Other scopes
 * offer just "custom".
 */
const PRESETS = ["sales_end", "event_start", "preregistration_end", "custom"];

/**
 * Without a metric the prize is given by hand, hence the "manual" moment. Empty texts, dates and
 * choices are "", while the two numbers use null, and bodyOf turns both into null for the server.
 */
const NEW_PRIZE: PrizeInput = {
  name: "",
  description: "",
  imageUrl: "",
  displayPhase: "always",
  prizeType: "physical",
  upgradeTicketTypeId: "",
  quantityLimit: null,
  detailsFields: [],
  subjectType: "customer",
  metric: "",
  targetValue: null,
  awardMoment: "manual",
  awardAtPreset: "",
  awardAt: "",
  countFrom: "",
  countUntil: "",
};

/**
 * Leaves out id, sortOrder and status, which the form doesn't edit and the server shouldn't get
 * back in a body. The three stamps become texts on the scope's clock, as the date fields and the
 * comparisons in validatePrize expect.
 */
function draftOf(scope: PrizeScope, { id: _id, sortOrder: _place, status: _status, ...prize }: Prize): PrizeInput {
  const [awardAt, countFrom, countUntil] = [prize.awardAt, prize.countFrom, prize.countUntil].map((stamp) =>
    toFieldTime(scope, stamp),
  );
  // Three stamps go in and three texts come out in the same order, so the assertions hold.
  return { ...prize, awardAt: awardAt!, countFrom: countFrom!, countUntil: countUntil! };
}

/**
 * Builds the request body from a cleaned input. The general step turns "" into null, and the
 * entries after it must come later to replace their raw values: a ticket type "17" becomes the
 * number 17, while "" becomes 0 and then null. The dates turn from field texts back into stamps.
 */
const bodyOf = (scope: PrizeScope, input: PrizeInput) =>
  toSnakeCase({
    ...Object.fromEntries(Object.entries(input).map(([name, value]) => [name, value === "" ? null : value])),
    upgradeTicketTypeId: Number(input.upgradeTicketTypeId) || null,
    awardAt: toStamp(scope, input.awardAt),
    countFrom: toStamp(scope, input.countFrom),
    countUntil: toStamp(scope, input.countUntil),
  });

/** Gives the server's problems their texts and fields, as the form shows them. */
function rethrowAtFields(failure: unknown): never {
  // A field named by the server wins over the one in PROBLEM_FIELDS. A code without a text of its
  // own is dropped here, as the form would have nothing to show for it.
  const errors = errorItemsOf(failure).flatMap(({ code = "", meta }) => {
    const field = meta?.field ?? PROBLEM_FIELDS[code as keyof typeof PROBLEM_FIELDS];
    const details = problemText(code);
    return details ? [{ code, details, meta: { field } }] : [];
  });
  // With no error left, the failure goes on unchanged, so that the caller can still read its
  // cause. Otherwise the new error keeps the status next to the translated items.
  throw errors.length
    ? Object.assign(new Error("The prize was refused."), { status: failureStatus(failure), errors })
    : failure;
}

interface PrizeDialogProps {
  scope: PrizeScope;
  /** Null for a new one. */
  prize: Prize | null;
  metrics: PrizeMetric[];
  /**
   * When false, a prize already meant for packs still shows the subject choice, so it can be
   * switched to customers. Left as it is, validatePrize reports packs_disabled.
   */
  packsEnabled: boolean;
  onClose: () => void;
}

/**
 * Holds the form and its two paths, for a new prize and for a saved one. Fields that depend on a
 * choice appear with it: the ticket type with an upgrade, the display phase with an event. The
 * hint below the name shows once the prize has awards and its trimmed name differs from the saved
 * one.
 */
export function PrizeDialog({ scope, prize, metrics, packsEnabled, onClose }: PrizeDialogProps) {
  const { t } = useTranslation("prizes");
  const format = useFormat();
  const isEvent = scope.type === "event";
  // The starting values, and also what validate compares the award time with. The listed prize
  // passed as "now" goes through the same draftOf, so both have the same shape.
  const saved = prize ? draftOf(scope, prize) : NEW_PRIZE;
  // A disabled query can still return cached data, so select empties the list outside an event as
  // well. While the types load the list is empty too, and validatePrize then skips its check
  // against them.
  const ticketTypes =
    useQuery({ ...ticketTypesQuery(scope.id), enabled: isEvent, select: (types) => (isEvent ? types : []) }).data ?? [];
  // Labels come from the section and the value: "type" with "voucher" reads the text
  // "type.voucher".
  const options = (section: string, values: string[]) =>
    values.map((value) => ({ value, label: t(`${section}.${value}`) }));
  const save = useWrite({
    async write(edit: Record<"values" | "saved", PrizeInput>, attempt) {
      // Both sides take the same two steps, so the comparison sees bodies of one form. If the
      // metric is cleared, for example, the new body has a null target and the "manual" moment,
      // and those count as changes too. What was hidden before and after is equal and isn't sent.
      const [body, before] = [edit.values, edit.saved].map((input) => bodyOf(scope, inputOf(input, metrics)));
      const path = rewardsPath(scope, "prizes");
      if (!prize) return apiClient.post(path, body, attempt).catch(rethrowAtFields);
      const changes = changesOf(before!, body!);
      // Nothing differs, so no request is made and the write resolves with undefined.
      if (!Object.keys(changes).length) return undefined;
      return apiClient.patch(`${path}/${prize.id}`, changes, attempt).catch(rethrowAtFields);
    },
    refreshes: { path: rewardsPath(scope) },
    success: prize ? t("toast.prizeUpdated") : t("toast.prizeCreated"),
    failure: (failure) => refusalText(failure, t("toast.prizeSaveFailed")),
  });

  // Checks the cleaned input, so a field that isn't on view can't block the form. If the award
  // time is unchanged, it serves as its own "now": the rule asks whether the award time is earlier
  // than now, and a time is not earlier than itself.
  function validate(draft: PrizeInput) {
    const problems = validatePrize(inputOf(draft, metrics), {
      metrics,
      scopeType: scope.type,
      packsEnabled,
      ticketTypeIds: ticketTypes.map(({ id }) => id),
      awardsCount: prize?.status.awardsCount ?? 0,
      // A prize that was given can still be edited without giving it anew.
      now: draft.awardAt && draft.awardAt === saved.awardAt ? draft.awardAt : fieldTimeNow(scope),
    });
    // Of entries with the same key the last one wins, hence the reversal: the first problem of a
    // field is the one shown. If a metric has both the wrong scope and the wrong subject, its
    // field names the scope.
    return Object.fromEntries(problems.toReversed().map(({ code, field }) => [field, problemText(code)]));
  }

  return (
    <FormDialog
      size="lg"
      title={prize ? t("dialog.editTitle") : t("dialog.newTitle")}
      submitLabel={prize ? t("actions.saveChanges") : t("dialog.add")}
      draftPlace={prize && `prize/${prize.id}`}
      initialValues={saved}
      undivided={[
        ["prizeType", "upgradeTicketTypeId"],
        ["metric", "targetValue"],
        ["awardMoment", "awardAtPreset", "awardAt"],
      ]}
      now={asListed({ ...overviewQuery(scope), select: ({ prizes }) => prizes }, prize, (now) => draftOf(scope, now))}
      validate={validate}
      onSubmit={(values, submission) => save({ values, saved: submission.saved })}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <TextField
            name="name"
            label={t("fields.name")}
            hint={!!prize?.status.awardsCount && values.name.trim() !== prize.name && t("fields.nameOfEarlier")}
            maxLength={120}
            required
            isFirst
          />
          <TextAreaField name="description" label={t("fields.description")} rows={2} />
          <FieldRow>
            <SelectField
              name="prizeType"
              label={t("fields.type")}
              required
              options={options("type", isEvent ? TYPES : TYPES.slice(0, -1))}
            />
            <NumberField name="quantityLimit" label={t("fields.quantity")} placeholder={t("fields.noLimit")} min={1} />
          </FieldRow>
          {values.prizeType === "ticket_upgrade" && (
            <SelectField
              name="upgradeTicketTypeId"
              label={t("fields.upgradeTo")}
              required
              options={ticketTypes.map((type) => ({ value: type.id, label: ticketLabel(type, format) }))}
            />
          )}
          <SectionHeader level={3} title={t("dialog.earning")} />
          {(packsEnabled || prize?.subjectType === "pack") && (
            <RadioField
              name="subjectType"
              label={t("fields.subject")}
              options={options("subject", ["customer", "pack"])}
            />
          )}
          <EarningFields scope={scope} metrics={metrics} />
          <SectionHeader level={3} title={t("dialog.forBuyers")} />
          <FieldRow>
            <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
              {isEvent && (
                <SelectField
                  name="displayPhase"
                  label={t("fields.phase")}
                  required
                  options={options("phase", PHASES)}
                />
              )}
              <CheckboxGroupField
                name="detailsFields"
                label={t("fields.details")}
                options={options("awards.details", DETAILS)}
              />
            </div>
            <UploadField name="imageUrl" label={t("fields.image")} filetype="image" />
          </FieldRow>
        </>
      )}
    </FormDialog>
  );
}

/**
 * Works on the values of the surrounding form, which it gets from useForm, so it has to be
 * rendered inside the dialog's form. What a hidden field still holds is cleared by inputOf, not
 * here.
 */
function EarningFields({ scope, metrics }: Pick<PrizeDialogProps, "scope" | "metrics">) {
  const { t } = useTranslation("prizes");
  const { values, patch } = useForm<PrizeInput>();
  // Undefined without a metric, and also for a key that the list lacks. In the second case the
  // target field still shows, with its plain label, but the counting window doesn't.
  const metric = metricOf(values, metrics);
  const zone = scope.timezone && t("dialog.timeZone", { zone: scope.timezone });
  const moments = (names: string[]) => names.map((value) => ({ value, label: t(`moment.${value}`) }));
  const presets = scope.type === "event" ? PRESETS : ["custom"];

  // Runs when another metric is chosen and resets what depended on the old one. A ranking needs a
  // fixed moment, so it forces "at_moment". Other metrics keep "at_moment" if it was set, and turn
  // "manual" into "as_soon_as_reached". The preset is filled in even when not yet on view, so a
  // later switch to "at_moment" finds one: "sales_end" for an event, "custom" elsewhere. Choosing
  // no metric passes through here too, and inputOf then brings back "manual".
  function suggestMoment(key: string) {
    // Looks up the key just chosen, because the form's values in this render still hold the former
    // metric.
    const ranks = metricOf({ metric: key }, metrics)?.supportsRank;
    const awardMoment = ranks || values.awardMoment === "at_moment" ? "at_moment" : "as_soon_as_reached";
    // 50 tickets to reach are neither 50 clicks nor 50 winners.
    patch({ metric: key, targetValue: null, awardMoment, awardAtPreset: values.awardAtPreset || presets[0] });
  }

  return (
    <>
      <FieldRow>
        <SelectField
          name="metric"
          label={t("fields.metric")}
          options={[{ value: "", label: t("earn.chosen") }, ...metrics.map((each) => metricOption(each, t))]}
          onChange={suggestMoment}
        />
        {values.metric && (
          <NumberField
            name="targetValue"
            label={metric?.supportsRank ? t("fields.places") : t("fields.target")}
            min={1}
            required
          />
        )}
      </FieldRow>
      {values.metric && (
        <FieldRow>
          <RadioField
            name="awardMoment"
            label={t("fields.moment")}
            options={[
              {
                value: "as_soon_as_reached",
                label: t("moment.as_soon_as_reached"),
                description: t("dialog.alreadyReached"),
              },
              ...moments(["at_moment"]),
            ]}
          />
          {values.awardMoment === "at_moment" && (
            <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
              <SelectField name="awardAtPreset" label={t("fields.preset")} required options={moments(presets)} />
              {values.awardAtPreset === "custom" && (
                <DateField withTime usualTime="10:00" name="awardAt" label={t("fields.awardAt")} hint={zone} required />
              )}
            </div>
          )}
        </FieldRow>
      )}
      {metric?.supportsWindow && (
        <FieldRow>
          <DateField withTime name="countFrom" label={t("fields.countFrom")} hint={zone} />
          <DateField withTime isEnd name="countUntil" label={t("fields.countUntil")} hint={zone} />
        </FieldRow>
      )}
    </>
  );
}
