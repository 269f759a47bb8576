import { useState } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { DateField } from "@/kit/form/fields";
import type { Paper } from "../traders";
import { TraderDocumentButton } from "../TraderDocumentButton";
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
  const { id, label, filename, status, expiresOn } = certificate;
  const isReadByOrin = certificate.expirySource === "orin";
  const path = `event/${eventId}/sales-vendors`;
  const setExpiry = useWrite({
    write: (expires_on: string | null, attempt) =>
      apiClient.post(`${path}/${traderId}/certificate-expiry`, { certificate_id: Number(id), expires_on }, attempt),
    refreshes: { path },
    failure: errorMessage,
  });
  const expiry = expiresOn ? t("certificates.expires", { date: day(expiresOn) }) : t("certificates.noExpiry");

  return (
    <li className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-x-3 tw:gap-y-2 tw:py-2">
      <span className="tw:min-w-0 tw:wrap-anywhere">
        {[label, filename].filter(Boolean).join(" · ")}
        <span className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
          {[t([`paperwork.${status}`, "paperwork.received"]), filename && expiry].filter(Boolean).join(" · ")}
          {isReadByOrin && <Badge variant="orin" size="small" text={t("certificates.readByOrin")} />}
        </span>
      </span>
      {filename && (
        <span className="tw:flex tw:flex-wrap tw:gap-2">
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
        </span>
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
    </li>
  );
}
