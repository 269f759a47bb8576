/*
 * Asks for confirmation before a contract is sent, and lets the user edit the message that goes
 * with it. The caller supplies the first text and does the sending in `onSend`; the dialog states
 * the consequences, one of them only for a contract with a booking.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { TextAreaField } from "@/kit/form/fields";
import type { Contract } from "../contracts";
import { useContractsLabels } from "../useContractsLabels";

interface ContractSendDialogProps {
  contract: Contract;
  message: string;
  /**
   * Gets the message trimmed, so one made of spaces alone arrives with no text.
   */
  onSend: (message: string) => Promise<unknown>;
  onClose: () => void;
}

export function ContractSendDialog({ contract, message, onSend, onClose }: ContractSendDialogProps) {
  const { t } = useContractsLabels();
  const { counterpartyName: name, counterpartyEmail: email, talentBookingId } = contract;
  return (
    <FormDialog
      title={t("send.title")}
      submitLabel={t("send.confirm")}
      cancelLabel={t("actions.back")}
      // It was meant for this contract, which the title doesn't name.
      draftName={false}
      initialValues={{ message }}
      onSubmit={(values) => onSend(values.message.trim())}
      onClose={onClose}
    >
      <p>{t("send.body", { name, email })}</p>
      <ul className="tw:list-disc tw:pl-5">
        <li>{t("send.point1")}</li>
        <li>{t("send.point2")}</li>
        {talentBookingId && <li>{t("send.point3")}</li>}
      </ul>
      <TextAreaField name="message" id="contract-send-message" label={t("send.message")} hint={t("send.messageHint")} />
    </FormDialog>
  );
}
