/*
 * Fetches a drafted email for one supplier and one list, lets the user edit it and sends it. Along
 * with the draft goes a snapshot, asked, of the supplier's items and times as the lists had them;
 * it travels in the form's values without a field of its own. Before sending, the lists are read
 * once more and compared with the snapshot, and a difference fetches a new draft and stops the
 * sending with a version conflict. So the order matters: snapshot, draft, edit, check, send.
 */
import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { versionConflict } from "@/kernel/api/failures";
import { list as listOf, number, readAnswer, record, text } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { keyOfPath } from "@/kernel/cache/refresh";
import { lookBefore } from "@/kernel/form/check-unchanged";
import { isSame } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { showToast } from "@/kit/popups/toast";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { addressWords, isValidEmail } from "@/kit/values/email-address";
import { EventOffNotice } from "@/workspace/EventOffNotice";
import { useHireListsFormat } from "../useHireListsFormat";
import { hireListsPath, hireListsQuery, type HireSupplier } from "./hire";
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
  // Each word lands in exactly one of the two results: a line with one valid address and the word
  // "Bo" gives one address and "Bo" among the others.
  const written = addressWords(line);
  return { addresses: written.filter(isValidEmail), others: written.filter((each) => !isValidEmail(each)) };
}

/** What the supplier's email says, as the lists have it now. */
async function readAsked(eventId: string, list: string, supplierId: string) {
  // A staleTime of 0 makes fetchQuery ask the server even when the lists are cached, since a
  // cached answer would hide the very changes being looked for.
  const query = { ...hireListsQuery(eventId), staleTime: 0, retry: false };
  const { lines, suppliers } = await queryClient.fetchQuery(query);
  // Narrowed to this list and supplier, so that changes to other suppliers' lines don't count as a
  // difference. For the same reason only the fields picked below are compared.
  const own = lines.filter((line) => line.list === list && line.supplier?.id === supplierId);
  return {
    items: own
      .filter(({ status, removed }) => status !== "cancelled" && !removed)
      .map(({ name, quantity, period, notes }) => ({ name, quantity, period, notes })),
    times: suppliers
      .filter(({ id }) => id === supplierId)
      .map(({ deliveryAt, collectionAt }) => ({ deliveryAt, collectionAt })),
  };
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
  const path = `${hireListsPath(eventId)}/suppliers/${supplierId}/${list}/draft`;
  const draft = useQuery({
    queryKey: keyOfPath(path),
    queryFn: async ({ signal }) => {
      // Read before the draft is asked for. A change made between the two requests then shows up
      // as a difference when sending; the other way round it would be in the snapshot but not in
      // the email, and go unnoticed.
      const asked = await readAsked(eventId, list, supplierId);
      return { ...readAnswer(SupplierSendDraft, await apiClient.get(path, { signal })), asked };
    },
    // A draft of an earlier sending says what was true then.
    gcTime: 0,
  });
  const title = t("send.title", { name });
  // Goes by the data and not by the loading state, so the form stays mounted while checkAsked
  // fetches the draft again.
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
  const { to, subject, bodyText, changes, asked } = draft.data;

  /** The server takes every supplier as told of what the lists hold, whatever the email says. */
  async function checkAsked(seen: typeof asked): Promise<void> {
    // When this look gives nothing, the sending goes ahead unchecked instead of being blocked.
    const now = await lookBefore(readAsked(eventId, list, supplierId), false);
    if (!now || isSame(now, seen)) return;
    // Awaited before the throw, so that the request for a new draft has finished by the time the
    // conflict reaches the form.
    await draft.refetch();
    throw versionConflict({});
  }
  return (
    <FormDialog
      size="lg"
      title={title}
      submitLabel={t("send.send")}
      cancelLabel={t("actions.cancel")}
      draftName={false}
      initialValues={{ to: to.join(", "), subject, bodyText, asked }}
      isSubmitDisabled={(values) =>
        !addressesIn(values.to).addresses.length || !values.subject.trim() || !values.bodyText.trim()
      }
      onSubmit={async (values, { saved }) => {
        // Must come before the send, as an email can't be taken back.
        await checkAsked(saved.asked);
        // Only the valid addresses are passed on. The subject is trimmed, but the message goes out
        // exactly as written.
        const input = {
          to: addressesIn(values.to).addresses,
          subject: values.subject.trim(),
          bodyText: values.bodyText,
        };
        const { delivery } = await mutations.send({ list, supplierId, input });
        // An uncertain delivery isn't treated as a failure: it warns, and the submit still ends
        // normally.
        if (delivery === "uncertain") showToast(t("toasts.sendUncertain"), "warning");
        else showToast(t("toasts.sent", { name }), "success");
      }}
      onClose={onClose}
    >
      {({ touch }) => (
        <>
          <EventOffNotice />
          <p>{changes.length ? t("send.withChanges", { count: changes.length }) : t("send.body", { name })}</p>
          <TextField
            name="to"
            id="hire-send-to"
            label={t("send.to")}
            required={t("send.noEmail")}
            check={(line) => {
              // The submit button asks only for one valid address, so a line with a good and a bad
              // one leaves it enabled; this check then names the first bad one.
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
