// What the brand's people add to a card payment.
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { ShownFailure } from "@/kernel/api/failures";
import { saveDownload } from "@/kernel/downloads/save-file";
import { layOver } from "@/kernel/form/form-values";
import { Form } from "@/kernel/form/Form";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { FileUploader } from "@/kit/files/FileUploader";
import { TextAreaField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { comma } from "@/kit/values/sentences";
import { formatBankingMoney } from "../../money/amounts";
import { bankingGet, bankingPath, fetchForSave } from "../../requests/banking-reads";
import { BankingEventField } from "../../events/BankingEventField";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import { useBankingWrite } from "../../useBankingWrite";
import { LinkedEvent } from "../LinkedEvent";
import {
  disputesQuery,
  DOCUMENT_TYPES,
  isDocument,
  moneyOf,
  transactionPath,
  transactionQuery,
  type CardTransaction,
} from "./card-transaction";
import { DisputeDialog } from "./DisputeDialog";
import { DisputeStatus, FileRow } from "./payment-display";
import { useBrandWrite } from "../../requests/useBrandWrite";

/**
 * canManage decides what is drawn: without it the sections show their content but no way to change
 * it.
 */
interface Props {
  brandId: string;
  payment: CardTransaction;
  canManage: boolean;
}
type Receipt = NonNullable<CardTransaction["team"]["receipts"]>[number];

const STACK = "tw:flex tw:flex-col tw:gap-3";

/**
 * Lists a payment's receipts, with three separate actions to add, remove and download. The first
 * two pass their attempt on to the request, and a file sent again after a lost answer is kept
 * once.
 */
export function ReceiptsSection({ brandId, payment, canManage }: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "transactions.team" });
  const { receipts, needsReceipt } = payment.team;
  const path = `${transactionPath(payment.transactionId)}/receipts`;
  // Receipt ids are encoded like the payment's, so deleting and downloading address the same
  // resource.
  const pathOf = ({ id }: Receipt) => `${path}/${encodeURIComponent(id)}`;
  const add = useBankingWrite({
    brandId,
    async write(file: File, attempt) {
      // The picker's accept list is only a hint that a browser lets people get round, so the file
      // is checked again before anything is sent.
      if (!isDocument(file)) throw new ShownFailure(t("fileRefused"));
      // The file travels as multipart form data, under the field name "file".
      const body = new FormData();
      body.set("file", file);
      await apiClient.post(bankingPath(brandId, path), body, attempt);
    },
    success: t("receiptAdded"),
  });
  // The question put by confirm appears through remove.dialog, so that has to stay in the rendered
  // output below.
  const remove = useBankingWrite({
    brandId,
    write: (receipt: Receipt, attempt) => apiClient.delete(bankingPath(brandId, pathOf(receipt)), attempt),
    confirm: ({ name }) => ({
      title: t("deleteTitle"),
      message: t("deleteBody", { name }),
      confirmLabel: t("delete"),
      tone: "danger",
    }),
    success: t("receiptDeleted"),
  });
  // Downloading changes nothing at the bank, so it has no confirmation, no success message and no
  // attempt.
  const download = useBrandWrite({
    brandId,
    // The whole file is read first and saved under the receipt's name afterwards, so a read that
    // fails saves nothing.
    write: async (receipt: Receipt) =>
      saveDownload(await bankingGet<Blob>(brandId, pathOf(receipt), { responseType: "blob" }), receipt.name),
  });
  // The line of text depends on three cases. If a receipt is needed and none is there, it asks for
  // one. If none is needed, an empty list says that there is no receipt, while null shows no text,
  // because the bank didn't say.
  return (
    <Card title={t("receipt")} data-walkthrough="vault-card-receipts-receipt" contentClassName={STACK}>
      {!receipts?.length && (needsReceipt || receipts) && (
        <p className="tw:text-ink-soft">{needsReceipt ? t("receiptNeeded") : t("noReceipt")}</p>
      )}
      {receipts?.map((receipt) => (
        <FileRow key={receipt.id} name={receipt.name} onRemove={canManage ? () => remove.start(receipt) : undefined}>
          <button type="button" className="tw:link tw:text-left" onClick={() => download.start(receipt)}>
            {receipt.name}
          </button>
        </FileRow>
      ))}
      {canManage && (
        <FileUploader
          filetype="archive"
          title={t("addReceipt")}
          subLabel={t("fileHint")}
          accept={DOCUMENT_TYPES}
          busy={add.isPending}
          onFileSelect={add.start}
        />
      )}
      {remove.dialog}
    </Card>
  );
}

/**
 * Shows a form to those who may manage and plain values to the others. Both start from the payment
 * as it was last read, but saving reads it again.
 */
export function NotesSection({ brandId, payment, canManage }: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "transactions.team" });
  const { note, eventId } = payment.team;
  const save = useBankingWrite({
    brandId,
    // saved is what the form started from and values is what it holds now. Both are needed to tell
    // what this person has changed.
    async write(edit: Record<"values" | "saved", { note: string; eventId: string }>, attempt) {
      // Note and event go out together in one PUT. Sending the form as it stands would also
      // overwrite an event that a colleague linked after the form was opened, hence the fresh
      // read. It belongs inside the write, where a security check that the bank asks for on
      // reading can still be answered as part of the save.
      const { team } = await fetchForSave(transactionQuery(brandId, payment.transactionId));
      // Cut down to the two fields of the form, so that all three arguments of layOver have the
      // same shape.
      const now = { note: team.note, eventId: team.eventId };
      const values = layOver(now, edit.saved, edit.values);
      // A note of nothing but spaces is stored empty. An empty eventId is sent as null, which says
      // that no event is linked, and not as an empty id.
      const body = { note: values.note.trim(), event_id: values.eventId || null };
      return apiClient.put(bankingPath(brandId, `${transactionPath(payment.transactionId)}/details`), body, attempt);
    },
    success: t("saved"),
  });
  return (
    <Card title={t("details")} data-walkthrough="vault-card-receipts-details">
      {canManage ? (
        <Form
          initialValues={{ note, eventId }}
          draftName={false}
          onSubmit={(values, { saved }) => save({ values, saved })}
        >
          <TextAreaField name="note" label={t("note")} rows={2} maxLength={500} />
          <BankingEventField name="eventId" brandId={brandId} />
          <KeptInMemory name="note" />
          <SaveBar saveLabel={t("save")} recordParams={["payment"]} />
        </Form>
      ) : (
        <DefinitionList>
          <DefinitionItem label={t("note")}>{note || "—"}</DefinitionItem>
          <DefinitionItem label={t("event")}>
            {eventId ? <LinkedEvent brandId={brandId} eventId={eventId} /> : "—"}
          </DefinitionItem>
        </DefinitionList>
      )}
    </Card>
  );
}

/**
 * Shows a payment's disputes, or the offer to open one where there are none. The dialog gets the
 * merchant's name from the caller.
 */
export function ProblemSection({ brandId, payment, canManage, merchant }: Props & { merchant: string }) {
  const { t } = useTranslation("banking", { keyPrefix: "dispute" });
  const disputes = useShowMore(disputesQuery(brandId, payment.transactionId), { prefix: "dispute-" });
  // The dialog is mounted only while this is true, so what it keeps in its own state goes when it
  // closes.
  const [isOpen, setOpen] = useState(false);
  // Only money that has left the account can be disputed. A CLEARING of -20.00 that is CLEARED
  // counts. An APPROVED AUTHORIZATION is a mere hold, and a refund of +20.00 came in. An amount
  // that can't be read counts as 0 and so isn't disputable either.
  const wasTaken =
    ["CLEARED", "APPROVED"].includes(payment.status) &&
    payment.transactionType !== "AUTHORIZATION" &&
    (moneyOf(payment)?.amount ?? 0) < 0;
  // Given to LoadState as its empty state, so the button is there only while the payment has no
  // dispute. Someone who may not manage reads the same text without the button.
  const offer = (
    <>
      <p className="tw:text-ink-soft">{wasTaken ? t("offer") : t("notTaken")}</p>
      {wasTaken && canManage && (
        <Button variant="tertiary" className="tw:self-start" onClick={() => setOpen(true)}>
          {t("title")}
        </Button>
      )}
    </>
  );
  // Disputes come as a list, so each gets a definition list of its own, and evidence is left out
  // where no file was attached.
  return (
    <Card title={t("sectionTitle")} data-walkthrough="vault-card-receipts-problem" contentClassName={STACK}>
      <LoadState of={disputes} empty={offer}>
        {(rows) =>
          rows.map(({ id, amount, status, reason, evidence }) => (
            <DefinitionList key={id}>
              <DefinitionItem label={t("amount")}>{formatBankingMoney(amount)}</DefinitionItem>
              <DefinitionItem label={t("statusLabel")}>
                <DisputeStatus status={status} />
              </DefinitionItem>
              <DefinitionItem label={t("reason")} className="tw:col-span-full">
                {reason}
              </DefinitionItem>
              {evidence.length > 0 && (
                <DefinitionItem label={t("evidence")} className="tw:col-span-full">
                  {evidence.map(({ name }) => name).join(comma())}
                </DefinitionItem>
              )}
            </DefinitionList>
          ))
        }
      </LoadState>
      {isOpen && (
        <DisputeDialog brandId={brandId} payment={payment} merchant={merchant} onClose={() => setOpen(false)} />
      )}
    </Card>
  );
}
