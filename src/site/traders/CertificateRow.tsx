/*
 * Shows one paper of a trader as a row, with buttons to open its file, confirm its expiry date or
 * change it. The paper's state is judged against the planned event, and the buttons appear once
 * there is both a file and an id. Confirming and changing go through the same write, which posts
 * the date and then refreshes the event's trader data.
 */
import { useState } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { RecordRow } from "@/kit/display/RecordList";
import { DateField } from "@/kit/form/fields";
import { stateOfPaper, type Paper } from "../traders";
import { TraderDocumentButton } from "./TraderDocumentButton";
import { useVendorLabels } from "../useTraderLabels";

interface CertificateRowProps {
  eventId: string;
  traderId: string;
  certificate: Paper;
  canManage: boolean;
}

/** A paper that a trader has sent or still owes, and how long it is valid. */
export function CertificateRow({ eventId, traderId, certificate, canManage }: CertificateRowProps) {
  const { t, day, errorMessage } = useVendorLabels();
  const [isEditing, setEditing] = useState(false);
  const { id, label, filename, expiresOn } = certificate;
  // Validity is measured at the end date of the planned event, not today, so a paper that runs out
  // before the event ends can be told apart.
  const state = stateOfPaper(certificate, usePlannedEvent().endDate);
  const isReadByOrin = certificate.expirySource === "orin";
  const path = `event/${eventId}/sales-vendors`;
  // Confirming posts the date that was read, unchanged, while the dialog posts the new one. An
  // emptied field arrives as "" and is turned into null, which stands for no expiry date.
  const setExpiry = useWrite({
    write: (expires_on: string | null, attempt) =>
      apiClient.post(`${path}/${traderId}/certificate-expiry`, { certificate_id: Number(id), expires_on }, attempt),
    refreshes: { path },
    failure: errorMessage,
  });
  // Worked out for every paper but shown just for those with a file, since a paper still owed has
  // no date worth stating.
  const expiry = expiresOn ? t("certificates.expires", { date: day(expiresOn) }) : t("certificates.noExpiry");

  return (
    <RecordRow
      title={label || filename}
      notes={[label && filename, t([`paperwork.${state}`, "paperwork.received"]), filename && expiry]}
    >
      {isReadByOrin && <Badge variant="orin" size="small" text={t("certificates.readByOrin")} />}
      {filename && id && (
        <>
          <TraderDocumentButton
            eventId={eventId}
            traderId={traderId}
            kind="certificate"
            id={id}
            label={t("certificates.open")}
          />
          {canManage && isReadByOrin && expiresOn && (
            <Button
              size="sm"
              variant="tertiary"
              data-confirms
              isLoading={setExpiry.isPending}
              onClick={() => setExpiry.start(expiresOn)}
            >
              {t("certificates.confirm")}
            </Button>
          )}
          {canManage && (
            <Button size="sm" variant="tertiary" onClick={() => setEditing(true)}>
              {t("certificates.changeDate")}
            </Button>
          )}
        </>
      )}
      {isEditing && (
        <FormDialog
          size="sm"
          title={label}
          initialValues={{ expiresOn: expiresOn ?? "" }}
          onSubmit={(values) => setExpiry(values.expiresOn || null)}
          onClose={() => setEditing(false)}
        >
          <DateField name="expiresOn" label={t("certificates.expiry")} />
        </FormDialog>
      )}
    </RecordRow>
  );
}
