import { useQuery } from "@tanstack/react-query";
import { list as listOf, number, record, text } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { FormDialog } from "@/kernel/form/FormDialog";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { showToast } from "@/kit/popups/toast";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { addressWords, isValidEmail } from "@/kit/values/email-address";
import { EventCancelledNotice } from "../contracts/EventCancelledNotice";
import { useHireListsFormat } from "../useHireListsFormat";
import { hireListsPath, type HireSupplier } from "./hire";
import type { HireListsActions } from "./useHireListsActions";

const SupplierSendDraft = record({
  to: listOf(text),
  subject: text,
  bodyText: text,
  /** Since it was last sent. */
  changes: listOf(record({ name: text, quantity: number })),
});

/** The addresses in a line, with whatever stands between them. */
export function addressesIn(line: string) {
  const written = addressWords(line);
  return { addresses: written.filter(isValidEmail), others: written.filter((each) => !isValidEmail(each)) };
}

interface SendToSupplierModalProps {
  eventId: string;
  list: string;
  supplier: HireSupplier;
  mutations: Pick<HireListsActions, "send">;
  onClose: () => void;
}

/** Sends a supplier their items in an email that Orin has drafted. */
export function SendToSupplierModal({ eventId, list, supplier, mutations, onClose }: SendToSupplierModalProps) {
  const { t } = useHireListsFormat();
  const { id: supplierId, name } = supplier;
  const draft = useQuery({
    ...recordQuery({ path: `${hireListsPath(eventId)}/suppliers/${supplierId}/${list}/draft`, of: SupplierSendDraft }),
    // A draft of an earlier sending says what was true then.
    gcTime: 0,
  });
  const title = t("send.title", { name });
  if (!draft.data)
    return (
      <BaseModal isOpen size="lg" title={title} onClose={onClose}>
        {draft.isError ? (
          <Callout iconName="error-circle" role="alert">
            {t("send.draftFailed")}
          </Callout>
        ) : (
          <LoadingPanel title={t("send.drafting")} />
        )}
      </BaseModal>
    );
  const { to, subject, bodyText, changes } = draft.data;
  return (
    <FormDialog
      size="lg"
      title={title}
      submitLabel={t("send.send")}
      cancelLabel={t("actions.cancel")}
      draftName={false}
      initialValues={{ to: to.join(", "), subject, bodyText }}
      isSubmitDisabled={(values) =>
        !addressesIn(values.to).addresses.length || !values.subject.trim() || !values.bodyText.trim()
      }
      onSubmit={async (values) => {
        const input = {
          to: addressesIn(values.to).addresses,
          subject: values.subject.trim(),
          bodyText: values.bodyText,
        };
        const { delivery } = await mutations.send({ list, supplierId, input });
        if (delivery === "uncertain") showToast(t("toasts.sendUncertain"), "warning");
        else showToast(t("toasts.sent", { name }), "success");
      }}
      onClose={onClose}
    >
      {({ touch }) => (
        <>
          <EventCancelledNotice />
          <p>{changes.length ? t("send.withChanges", { count: changes.length }) : t("send.body", { name })}</p>
          <TextField
            name="to"
            id="hire-send-to"
            label={t("send.to")}
            required={t("send.noEmail")}
            check={(line) => {
              const { addresses, others } = addressesIn(line);
              if (!addresses.length) return t("send.noEmail");
              return others.length > 0 && t("send.badAddress", { address: others[0] });
            }}
            onFocus={() => touch("to")}
            isFirst={!to.length}
          />
          <TextField name="subject" id="hire-send-subject" label={t("send.subject")} required />
          <TextAreaField name="bodyText" id="hire-send-body" label={t("send.message")} rows={14} required />
        </>
      )}
    </FormDialog>
  );
}
