/*
 * Lists the payouts recorded under one repayment agreement and lets those with mayRecord add one
 * or reverse one. The panel holds a single piece of state that says which dialog is open, and each
 * dialog builds its own write with useBankingWrite, then calls CapitalAgreementService with the
 * request id and headers that the write hands it. Amounts are typed text in the form, are turned
 * into wire amounts on the way out and are shown through formatDecimal in the agreement's
 * currency. A reversed advance stays in the list with a badge in place of its button.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { FieldRow } from "@/kit/form/Field";
import { DateField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { LoadState } from "@/kit/status/LoadState";
import { AmountField } from "../../money/AmountField";
import { toWireAmount } from "../../money/amounts";
import { UnclearRequestNotice } from "../../requests/UnclearRequestNotice";
import { useBankingWrite } from "../../useBankingWrite";
import { advancesQuery, CapitalAgreementService } from "../agreement-service";
import { CapitalReasonField } from "../capital-fields";
import { formatDecimal, SHORT_REASON, type CapitalAdvance, type CapitalRepaymentAgreement } from "../capital-records";

interface Props {
  brandId: string;
  agreement: CapitalRepaymentAgreement;
}

const useTexts = () => useTranslation("banking", { keyPrefix: "capitalRepayment.advances" }).t;

/** What the provider has paid out under an agreement. */
export function CapitalAdvancesPanel({ mayRecord, ...props }: Props & { mayRecord: boolean }) {
  // The signature has already split off mayRecord, so props holds just what both dialogs need and
  // can be spread into either of them.
  const { brandId, agreement } = props;
  const t = useTexts();
  const format = useFormat();
  const advances = useQuery(advancesQuery(brandId, agreement.id));
  // One value covers three states: undefined is no dialog, "new" is the record dialog, and an
  // advance is the reversal dialog for that very row. Both dialogs can therefore not be open
  // together.
  const [open, setOpen] = useState<CapitalAdvance | "new">();
  const close = () => setOpen(undefined);
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <div className="tw:flex tw:items-center tw:justify-between tw:gap-2">
        <h4 className="tw:text-sm tw:font-semibold">{t("title")}</h4>
        {mayRecord && (
          <Button variant="tertiary" size="xs" onClick={() => setOpen("new")}>
            {t("record")}
          </Button>
        )}
      </div>
      <LoadState of={advances} empty={<p className="tw:text-sm tw:text-ink-soft">{t("empty")}</p>}>
        {(rows) => (
          <RecordList>
            {rows.map((advance) => (
              <RecordRow
                key={advance.id}
                title={formatDecimal(advance.amount, agreement.currency)}
                notes={[format.venueDay(advance.paidOn), advance.providerReference]}
              >
                {advance.reversed && <Badge variant="silver" text={t("reversed")} />}
                {!advance.reversed && mayRecord && (
                  <Button variant="tertiary" size="xs" onClick={() => setOpen(advance)}>
                    {t("reverse")}
                  </Button>
                )}
              </RecordRow>
            ))}
          </RecordList>
        )}
      </LoadState>
      {open === "new" && <RecordDialog {...props} onClose={close} />}
      {open && open !== "new" && <ReverseDialog {...props} advance={open} onClose={close} />}
    </div>
  );
}

/**
 * Serves as the blank form and, through typeof, as the type of the draft. The amount stays typed
 * text until amountOf converts it.
 */
const NEW_ADVANCE = { amount: "", paidOn: "", providerReference: "", reason: "" };

function RecordDialog({ brandId, agreement: { id, currency }, onClose }: Props & { onClose: () => void }) {
  const t = useTexts();
  // Taken once when the dialog mounts, so the latest selectable day does not move on re-renders. A
  // dialog left open past midnight keeps the day on which it was opened.
  const [today] = useState(() => new Date());
  // Used for the request body and for the confirmation text alike, so the amount that the user
  // confirms is the amount sent. An amount that cannot be converted becomes an empty string
  // instead of undefined.
  const amountOf = (draft: typeof NEW_ADVANCE) => toWireAmount(draft.amount, currency) ?? "";
  const save = useBankingWrite({
    brandId,
    creates: "capital_advance",
    // Covers the agreement and the whole draft as typed, so a change to any field, even an added
    // space, gives a different identity.
    identity: (draft: typeof NEW_ADVANCE) => [id, draft],
    write(draft, { requestId, headers }) {
      // Trimming happens here and not in the draft. A reference of only spaces becomes undefined
      // and so drops out of a JSON body, while " AB-1 " is sent as "AB-1"; the reason is sent as a
      // string even when empty.
      const texts = { provider_reference: draft.providerReference.trim() || undefined, reason: draft.reason.trim() };
      const body = { request_id: requestId, amount: amountOf(draft), paid_on: draft.paidOn, ...texts };
      return CapitalAgreementService.recordAdvance(brandId, id, body, headers);
    },
    confirm: (draft) => ({
      title: t("recordQuestion"),
      message: t("recordMessage", { amount: formatDecimal(amountOf(draft), currency) }),
      confirmLabel: t("record"),
    }),
    success: t("toast.recorded"),
    failure: t("toast.recordFailed"),
    onSuccess: onClose,
  });
  // save has three uses below: it handles the submit, feeds the notice about an unclear request
  // and supplies the dialog element at the end of the form.
  return (
    <FormDialog
      title={t("record")}
      initialValues={NEW_ADVANCE}
      draftName={false}
      submitLabel={t("record")}
      onSubmit={save}
      onClose={onClose}
    >
      <UnclearRequestNotice of={save} />
      <FieldRow>
        <AmountField name="amount" currency={currency} required isFirst />
        <DateField name="paidOn" label={t("paidOn")} maxDate={today} required />
      </FieldRow>
      <TextField name="providerReference" label={t("reference")} />
      <CapitalReasonField least={SHORT_REASON} />
      {save.dialog}
    </FormDialog>
  );
}

function ReverseDialog(props: Props & { advance: CapitalAdvance; onClose: () => void }) {
  const { brandId, agreement, advance, onClose } = props;
  const t = useTexts();
  const reverse = useBankingWrite({
    brandId,
    creates: "capital_reversal",
    // The advance id is part of the identity because one agreement can have several advances, and
    // two of them may be reversed for the same reason.
    identity: (reason: string) => [agreement.id, advance.id, reason],
    // The reason comes in already trimmed by onSubmit, so the identity and the body hold the same
    // text.
    write: (reason, { requestId, headers }) =>
      CapitalAgreementService.reverseAdvance(
        brandId,
        agreement.id,
        advance.id,
        { request_id: requestId, reason },
        headers,
      ),
    success: t("toast.reversed"),
    failure: t("toast.reverseFailed"),
  });
  return (
    <FormDialog
      title={t("reverseQuestion")}
      tone="danger"
      initialValues={{ reason: "" }}
      draftName={false}
      submitLabel={t("reverse")}
      onSubmit={({ reason }) => reverse(reason.trim())}
      onClose={onClose}
    >
      <p>{t("reverseMessage", { amount: formatDecimal(advance.amount, agreement.currency) })}</p>
      <CapitalReasonField least={SHORT_REASON} isFirst />
    </FormDialog>
  );
}
