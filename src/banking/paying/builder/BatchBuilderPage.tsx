/*
 * Takes a payment batch from editing to review to a prepared batch, with one form holding the
 * draft throughout. The page reads an event and its payees from the address, waits for their rows
 * and the event's name, and mounts the form with them as starting values. The first submit
 * switches to the review; the second checks what the payees are still owed, where that applies,
 * and sends the request. The stage lives in the page, whose subtitle depends on it, while the
 * form's values outlast the switch.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { Form, FormFailure, SubmitButton } from "@/kernel/form/Form";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { FieldRow } from "@/kit/form/Field";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { vaultPaymentBatchBuilderWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useEvent } from "@/kernel/events/event-query";
import { cutText } from "@/kit/values/cut-text";
import { sentences } from "@/kit/values/sentences";
import { BankingEventField } from "../../events/BankingEventField";
import { batchAddress } from "../payout-batch";
import { UnclearRequestNotice } from "../../requests/UnclearRequestNotice";
import { useBankingWrite } from "../../useBankingWrite";
import { batchFailureText, prepareBatch, type PrepareBatchRequest } from "../batches/batch-service";
import { BatchEvent } from "../batches/BatchEvent";
import { BatchPayments, converts } from "../batches/BatchPayments";
import { BatchTotals } from "../batches/BatchTotals";
import { WhenToPayField } from "../batches/WhenToPayField";
import { formatBatchDate, paymentProblems, worded } from "../payment-rules";
import { MAX_PAYMENTS, moneyOf, NAME_LIMIT, newRow, prepareRequestOf, referenceOf, totalsOf } from "./batch-draft";
import type { BatchDraft, BatchRow } from "./batch-draft";
import { checkOwed, usePayeeRows, withReferences } from "./payee-rows";
import { PaymentRows } from "./PaymentRows";

export function BrandBankingPaymentBatchBuilder() {
  const { t } = useTranslation("vaultPayments");
  const brandId = useOpenBrand().id;
  const mayPrepare = useMay("brand.moveMoney");
  const [address] = useSearchParams();
  const eventId = address.get("event") ?? "";
  // Payees count only along with an event. `event=e1&payees=a,,b` gives [a, b], while a missing
  // event, or a list with nothing between its commas, gives an empty array and so the unfilled
  // form.
  const payeeIds = (eventId && address.get("payees")?.split(",").filter(Boolean)) || [];
  const prefill = usePayeeRows(brandId, eventId, payeeIds);
  const event = useEvent(payeeIds.length ? eventId : null);
  const loading = <LoadingPanel label={t("builder.prefillLoading")} />;
  const [isReviewing, setReviewing] = useState(false);
  const builder = { brandId, eventId, isReviewing, setReviewing };

  // Without the role neither form is mounted. With payees the form waits for the rows and then for
  // the event, because it reads its starting values once and a name that came later would be lost.
  return (
    <DashboardSectionShell
      width="focused"
      title={t("builder.pageTitle")}
      subtitle={t(isReviewing ? "review.subtitle" : "builder.pageSubtitle")}
      back={{ to: `/brand/${brandId}/banking/payment-batches`, label: t("detail.back") }}
    >
      {!mayPrepare && <Callout iconName="info">{t("builder.errors.notOwnerOrAdmin")}</Callout>}
      {mayPrepare && !payeeIds.length && <BatchForm {...builder} />}
      {mayPrepare && payeeIds.length > 0 && (
        <LoadState of={prefill} failedTitle={t("builder.prefillError")} loading={loading}>
          {(rows) =>
            event.isFetched ? <BatchForm {...builder} owed={rows} suggestedName={event.data?.displayName} /> : loading
          }
        </LoadState>
      )}
    </DashboardSectionShell>
  );
}

interface BatchFormProps {
  brandId: string;
  eventId: string;
  /** The people that the event still owes, where the page was opened for them. */
  owed?: BatchRow[];
  suggestedName?: string | null;
  isReviewing: boolean;
  setReviewing: (isReviewing: boolean) => void;
}

function BatchForm({ brandId, eventId, owed, suggestedName, isReviewing, setReviewing }: BatchFormProps) {
  const { t } = useTranslation("vaultPayments");
  const goOn = useGoOn();
  // Worked out once at mount, so that a render neither replaces the draft nor uses up new row
  // keys. An empty list of owed rows is treated like a missing one: the form then starts with one
  // blank row.
  const [start] = useState((): BatchDraft => ({
    name: cutText(suggestedName ?? "", NAME_LIMIT),
    eventId,
    when: "now",
    payOn: "",
    rows: owed?.length ? withReferences(owed, suggestedName ?? "") : [newRow()],
  }));
  // Undefined means that the page was opened without payees, [] that none of them is owed, so just
  // the second shows the notice.
  const [isNobodyOwed] = useState(owed?.length === 0);
  const prepare = useBankingWrite({
    brandId,
    creates: "vpb",
    write: (request: PrepareBatchRequest, attempt) => prepareBatch(brandId, request, attempt),
    onSuccess: ({ batchId }) =>
      goOn(batchAddress(brandId, batchId), { replace: true, state: { confirmedNavigation: true } }),
    success: t("builder.toast.prepared"),
    failure: (failure) => batchFailureText(failure) ?? t("builder.errors.prepareFailed"),
  });
  useWalkthrough(vaultPaymentBatchBuilderWalkthrough, { enabled: !isReviewing });

  // `validate` returns one text for the whole list when it is too long, and otherwise one result
  // per row, in row order. With 101 rows no row has a result of its own, which is why the hint to
  // fix highlighted fields is held back above MAX_PAYMENTS. The add button stops at the limit, but
  // prefilled rows aren't cut here.
  return (
    <Form<BatchDraft>
      draftName={false}
      initialValues={start}
      validate={({ rows }) => ({
        rows:
          rows.length > MAX_PAYMENTS
            ? t("builder.errors.tooManyRows", { max: MAX_PAYMENTS })
            : rows.map((row) => worded(paymentProblems(row), (key) => t(`builder.errors.${key}`))),
      })}
      onSubmit={async (draft, { keepEditing }) => {
        // checkOwed is awaited first, so if it throws, nothing is prepared. It is left out once
        // the draft is for another event, as the rows then pay none of this event's payees.
        if (isReviewing) {
          // One that may be prepared already is only looked for.
          if (draft.eventId === eventId && !prepare.isUnclear) await checkOwed(brandId, eventId, draft.rows);
          // Takes the event of the address and not the draft's, since payee ids go along just when
          // the two agree. Opened for event A and switched to B, the batch is sent for B with no
          // payee_id on its rows.
          return prepare(prepareRequestOf(draft, eventId));
        }
        keepEditing();
        return setReviewing(true);
      }}
    >
      {({ values, hasErrors, isDirty, isSubmitting }) => (
        <>
          <KeptInMemory />
          {isReviewing ? (
            <Review draft={values} />
          ) : (
            <>
              {isNobodyOwed && <Callout iconName="info">{t("builder.prefillEmpty")}</Callout>}
              <Details brandId={brandId} />
              <PaymentRows brandId={brandId} />
            </>
          )}
          <div
            data-walkthrough="vault-batch-builder-totals"
            data-save-bar
            className="tw:sticky tw:bottom-3 tw:z-(--z-sticky) tw:flex tw:flex-col tw:gap-2.5 tw:rounded-card tw:bg-surface tw:px-4 tw:py-3 tw:shadow-floating"
          >
            <UnclearRequestNotice of={prepare} />
            <FormFailure />
            {hasErrors && !isReviewing && values.rows.length <= MAX_PAYMENTS && (
              <output className="tw:text-sm tw:text-danger">{t("builder.errors.fixHighlighted")}</output>
            )}
            <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
              <div className="tw:grow">
                <div className="tw:text-sm tw:text-ink-soft">
                  {isReviewing ? t("review.totalLabel", { count: values.rows.length }) : t("builder.totalsTitle")}
                </div>
                <BatchTotals totals={totalsOf(values.rows)} emptyText={t("builder.totalsEmpty")} />
              </div>
              {isReviewing && (
                <Button variant="tertiary" disabled={isSubmitting} onClick={() => setReviewing(false)}>
                  {t("review.backToEdit")}
                </Button>
              )}
              <SubmitButton>{t(isReviewing ? "review.prepare" : "builder.review")}</SubmitButton>
            </div>
          </div>
          {isDirty && <RouteLeavingGuard routerWillLeave={() => isSubmitting} />}
        </>
      )}
    </Form>
  );
}

/**
 * Edits what holds for the whole batch. The name's length is checked after trimming, as the
 * request trims it: 120 letters and a trailing space pass, 121 letters don't. Choosing another
 * event here also means that the rows are sent without their payees.
 */
function Details({ brandId }: { brandId: string }) {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "builder" });
  return (
    <Card title={t("detailsTitle")} contentClassName="tw:flex tw:flex-col tw:gap-4">
      <FieldRow data-walkthrough="vault-batch-builder-details">
        <TextField
          name="name"
          label={t("field.name")}
          placeholder={t("placeholder.name")}
          required={t("errors.nameRequired")}
          check={(name) => name.trim().length > NAME_LIMIT && t("errors.nameTooLong")}
        />
        <BankingEventField name="eventId" brandId={brandId} label={t("field.event")} hint={t("eventHint")} />
      </FieldRow>
      <WhenToPayField walkthroughId="vault-batch-builder-when" />
    </Card>
  );
}

/**
 * Kept outside the component so that the ref stays the same function. React would call an inline
 * one again after each render and scroll the page back each time. On unmount it gets null, hence
 * the `?.`.
 */
const showFromTop = (element: HTMLElement | null) => element?.scrollIntoView({ block: "center" });

function Review({ draft }: { draft: BatchDraft }) {
  const { t } = useTranslation("vaultPayments");
  // Shows what will be sent rather than what was typed: a blank reference becomes the batch's
  // name, by the same referenceOf that the request uses. With the name "May crew" and a reference
  // of two spaces, the payment shows "May crew".
  const payments = draft.rows.map((row) => ({ ...row, reference: referenceOf(row, draft), money: moneyOf(row) }));
  // The date goes by payOn, as the request does, and not by `when`. One payment that converts is
  // enough to add the note on conversion.
  return (
    <Card
      title={t("review.title")}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
      data-walkthrough="vault-batch-builder-review"
    >
      <div ref={showFromTop}>
        <DefinitionList className="tw:sm:grid-cols-3">
          <DefinitionItem label={t("builder.field.name")}>{draft.name}</DefinitionItem>
          <DefinitionItem label={t("builder.field.event")}>
            <BatchEvent eventId={draft.eventId} />
          </DefinitionItem>
          <DefinitionItem label={t("send.whenLabel")}>{formatBatchDate(draft.payOn) || t("send.now")}</DefinitionItem>
        </DefinitionList>
      </div>
      <Callout iconName="info">
        {sentences(t("review.nothingMovesYet"), payments.some(converts) && t("review.convertNote"))}
      </Callout>
      <BatchPayments payments={payments} eventId={draft.eventId} />
    </Card>
  );
}
