/*
 * Creates a promotion, or edits one, in a single form dialog for its codes, discounts, schedule
 * and limits. Stored data enters the form through `promotionToFormValues` and leaves it through
 * `buildPromotionPayload`. A create sends the submitted values directly, while an edit first
 * fetches the promotions again and lays the user's changes over what is stored by then. The
 * schedule and code fields read the current values from the surrounding form, so they have to be
 * rendered inside the `FormDialog`.
 */
import { useTranslation } from "react-i18next";
import { queryClient } from "@/kernel/cache/query-client";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { layOver, type Undivided } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { FieldRow } from "@/kit/form/Field";
import { DateField, NumberField, TagsField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { splitNames } from "@/kit/inputs/add-tags";
import { Card } from "@/kit/layout/Card";
import { getEventCurrencyCodes } from "@/tickets/event-currencies";
import { CodeLinksCard } from "./CodeLinksCard";
import { CopyPromotionLink } from "./CopyPromotionLink";
import { DiscountsCard } from "./DiscountsCard";
import { getPromotionConfig } from "./promotion-facts";
import { buildPromotionPayload, codeKey, codeProblem, MAX_CODE_LENGTH } from "./promotion-form";
import { promotionToFormValues, validatePromotionForm, type PromotionFormValues } from "./promotion-form";
import {
  createPromotion,
  exportPromotion,
  promotionsQuery,
  updatePromotion,
  type Promotion,
} from "../promotion-service";

/**
 * Fields that have to move together when an edit is merged with newer stored values. A
 * `percentage` from one side under the `discountType` of the other, or a shared limit without its
 * toggle, would be a combination that nobody entered.
 */
const ONE_CHOICE: Undivided<PromotionFormValues> = [
  ["discountType", "percentage", "amounts"],
  ["useSharedQuantityLimit", "sharedQuantityLimit"],
];

interface PromotionModalProps {
  /** None for a new one. */
  promotion?: Promotion;
  /** The `codeKey`s of the event's other promotions. */
  existingCodes: ReadonlySet<string>;
  onClose: () => void;
}

/**
 * The presence of `promotion` is what switches from creating to editing. A cancelled event can
 * still be looked at here, but submitting, the codes and the schedule are disabled.
 */
export function PromotionModal({ promotion, existingCodes, onClose }: PromotionModalProps) {
  const { t } = useTranslation("events", { keyPrefix: "promotions" });
  const event = useOpenEvent();
  const isCancelled = isEventCancelled(event);
  const currencies = getEventCurrencyCodes(event);
  // Bound to the event's currencies and the taken codes once, because it serves twice: the dialog
  // gets it for the typed values, and `layOver` gets it for the merged ones.
  const validate = (values: PromotionFormValues) => validatePromotionForm(values, { currencies, existingCodes }, t);
  const save = useWrite({
    // `saved` matters only for an edit, where the dialog's own starting point is needed to tell
    // what the user changed from what changed in storage meanwhile.
    async write({ values, saved }: Record<"values" | "saved", PromotionFormValues>, attempt) {
      if (!promotion) return createPromotion(event.id, buildPromotionPayload(values, currencies), attempt);
      // `staleTime: 0` makes a cached list count as stale, so the merge starts from fresh data. If
      // this fetch fails, the write rejects here and no update is sent.
      const all = await queryClient.fetchQuery({ ...promotionsQuery(event.id), staleTime: 0 });
      const now = promotionToFormValues(currentOf(all, promotion), currencies);
      // `now` is used twice: as the base under the changes, and by the payload builder to see what
      // was set before. A start date that is stored but emptied in the form goes out as null,
      // while one that was never set stays undefined.
      const payload = buildPromotionPayload(layOver(now, saved, values, validate, ONE_CHOICE), currencies, now);
      return updatePromotion(promotion.id, event.id, payload, attempt);
    },
    refreshes: { eventId: event.id },
    success: t(promotion ? "updateSuccess" : "createSuccess"),
  });
  // Takes the id alone, so unsaved changes in the form play no part in the export.
  const download = useWrite({ write: (id: string) => exportPromotion(event.id, id) });

  return (
    <FormDialog
      id={`promotion-${promotion ? "edit" : "create"}-form`}
      title={t(promotion ? "editTitle" : "createTitle")}
      draftPlace={promotion && `promotion/${promotion.id}`}
      size="lg"
      submitLabel={promotion ? undefined : t("createTitle")}
      isSubmitDisabled={isCancelled}
      initialValues={promotionToFormValues(promotion, currencies)}
      validate={validate}
      undivided={ONE_CHOICE}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
      actions={
        promotion &&
        getPromotionConfig().canExport && (
          <Button variant="tertiary" isLoading={download.isPending} onClick={() => download.start(promotion.id)}>
            {t("exportCodes")}
          </Button>
        )
      }
    >
      <TextField
        name="name"
        label={t("descriptionTitle")}
        hint={t("descriptionHint")}
        placeholder={t("enterDescription")}
        required
        isFirst
      />
      <CodesField savedCodes={promotion?.codes} existingCodes={existingCodes} disabled={isCancelled} />
      <DiscountsCard promotion={promotion} />
      <Card
        icon="clock-2"
        title={t("scheduleTitle")}
        subtitle={event.timezone ? t("scheduleHintInZone", { zone: event.timezone }) : t("scheduleHint")}
      >
        <ScheduleFields disabled={isCancelled} />
      </Card>
      <Card icon="settings" title={t("limitsTitle")} contentClassName="tw:flex tw:flex-col tw:gap-4">
        <ToggleField name="useSharedQuantityLimit" label={t("useSharedLimit")} hint={t("sharedLimitHint")}>
          <NumberField name="sharedQuantityLimit" label={t("usesPerCode")} min={1} required />
        </ToggleField>
        <NumberField name="autoApplyMinQuantity" label={t("autoApply")} hint={t("autoApplyHint")} min={1} />
      </Card>
      {promotion && <CodeLinksCard promotion={promotion} />}
    </FormDialog>
  );
}

function ScheduleFields({ disabled }: { disabled: boolean }) {
  const { t } = useTranslation("events", { keyPrefix: "promotions" });
  const event = useOpenEvent();
  // The start as it stands in the form, not as stored. Both fields follow it: the end takes it as
  // its usual day, and the start gets the event's time as its usual one only once it has a value.
  const { startDate } = useForm<PromotionFormValues>().values;
  const shared = { withTime: true, disabled };
  return (
    <FieldRow>
      {/* Most begin long before the event, so only a date that is there can be on its night. */}
      <DateField {...shared} name="startDate" label={t("startTime")} usualTime={startDate && event.startDate} />
      <DateField {...shared} name="endDate" label={t("endTime")} isEnd usualDay={startDate} wholeEnd={event.endDate} />
    </FieldRow>
  );
}

interface CodesFieldProps {
  savedCodes?: string[];
  existingCodes: ReadonlySet<string>;
  disabled: boolean;
}

function CodesField({ savedCodes, existingCodes, disabled }: CodesFieldProps) {
  const { t } = useTranslation("events", { keyPrefix: "promotions" });
  // Keys of the codes now in the form, used for the duplicate check and to notice removals. With A
  // and B saved and B taken out, B's key is missing and the hint becomes `codesRemoved`. For a new
  // promotion `savedCodes` is undefined, which isn't `false`, so the normal hint stays.
  const own = new Set(useForm<PromotionFormValues>().values.codes.map(codeKey));
  return (
    <TagsField
      name="codes"
      label={t("promoCodesTitle")}
      hint={t(savedCodes?.every((code) => own.has(codeKey(code))) === false ? "codesRemoved" : "promoCodesHint")}
      required={t("validation.atLeastOnePromoCode")}
      placeholder={t("enterCode")}
      addButtonLabel={t("addCode")}
      disabled={disabled}
      mostShown={24}
      split={splitNames}
      normalizeTag={(text) => text.replaceAll(/\s/g, "")}
      validateTag={(code) => {
        // The problem is a translation key such as `codeTooLong`, and undefined means the code is
        // accepted. `max` is passed along with whichever key it is.
        const problem = codeProblem(code, own, existingCodes);
        return problem && t(problem, { max: MAX_CODE_LENGTH });
      }}
      renderTagSuffix={(code) => <CopyPromotionLink code={code} />}
    />
  );
}
