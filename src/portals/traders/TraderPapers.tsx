/*
 * Two folding cards of a trader's page: one shows the terms and takes a signature, the other lists
 * certificates and takes new ones. Both draw straight from the loaded page and send through the
 * actions made from the link's token, so neither keeps a copy of what was sent. On a read-only
 * page the forms go away while the records stay. What is owed and how each certificate is badged
 * are judged against the same moment, the one until which papers must hold.
 */
import { ContractSignForm } from "@/artists/ContractSignForm";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { DateField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { papersToChase, stateOfPaper } from "@/site/traders";
import { useVendorLabels } from "@/site/useTraderLabels";
import { FilesField } from "./FilesField";
import { papersHoldUntil, type TraderCardProps } from "./trader-link";
import { useTraderPageActions } from "./useTraderPageActions";

/** What they agree to. */
export function TradingTerms({ token, page: { contract, readOnly } }: TraderCardProps) {
  // The hook has to run before the early return below, as React needs the same hooks in the same
  // order at each render.
  const { t, instant } = useVendorLabels();
  const { acceptContract } = useTraderPageActions(token);
  if (!contract) return null;
  // The digest is sent back with the signature and is also the form's key, so terms that change
  // while the page is open bring a fresh form and not one half filled in for the old text.
  const { terms, digest, acceptedAt, acceptedBy } = contract;
  // Either field is enough: a contract with a signer but no time is folded and can't be signed
  // again, though its status line stays empty because that needs the time.
  const isAccepted = !!(acceptedAt || acceptedBy);
  return (
    <CollapsibleCard
      id="terms"
      closed={isAccepted}
      title={t("portalPage.terms.title")}
      status={acceptedAt && t("portalPage.terms.accepted", { name: acceptedBy, date: instant(acceptedAt) })}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      <p className="tw:wrap-anywhere tw:whitespace-pre-line">{terms}</p>
      {!isAccepted && !readOnly && (
        <ContractSignForm
          // What was agreed to are these terms and no others.
          key={digest}
          consentText={t("portalPage.terms.consent")}
          signLabel={t("portalPage.terms.accept")}
          onSign={(signing) => acceptContract({ ...signing, digest })}
        />
      )}
    </CollapsibleCard>
  );
}

/**
 * The label is replaced below by that of the first paper owed. Files are a list because the files
 * field works with one, but it demands a file and takes at most one, so the first entry is the one
 * to send.
 */
const NEW_CERTIFICATE = { label: "", files: [] as File[], expiresOn: "" };

/** Insurance, food hygiene and the like, with those that the event team still waits for. */
export function Certificates({ token, page: { certificates, event, readOnly } }: TraderCardProps) {
  const { t, day } = useVendorLabels();
  const { addCertificate } = useTraderPageActions(token);
  // Decides whether the card starts open and which label the form suggests. If two papers are
  // owed, the first is suggested.
  const owed = papersToChase(certificates, papersHoldUntil(event));
  // On a read-only page nobody can send what is missing, so those rows are dropped. If none are
  // left the card goes too; otherwise it stays even when empty, because it holds the form.
  const shown = readOnly ? certificates.filter(({ status }) => status !== "missing") : certificates;
  if (readOnly && !shown.length) return null;
  return (
    <CollapsibleCard
      id="certificates"
      closed={readOnly || !owed.length}
      title={t("portalPage.certificates.title")}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      <RecordList>
        {shown.map((certificate, place) => (
          <RecordRow
            key={place}
            title={certificate.label}
            notes={[
              certificate.filename,
              certificate.expiresOn && t("certificates.expires", { date: day(certificate.expiresOn) }),
            ]}
          >
            <StatusBadge
              status={stateOfPaper(certificate, papersHoldUntil(event))}
              texts="eventVendors:paperwork"
              exceptions={{ missing: "pending", runsOut: "pending", received: "success" }}
            />
          </RecordRow>
        ))}
      </RecordList>
      {!readOnly && (
        <Form
          draftName="certificate"
          clearsOnSubmit
          initialValues={{ ...NEW_CERTIFICATE, label: owed[0]?.label ?? "" }}
          onSubmit={({ files, ...certificate }) => addCertificate({ ...certificate, file: files[0]! })}
        >
          <TextField name="label" label={t("portalPage.certificates.label")} required maxLength={200} />
          <FilesField
            name="files"
            label={t("portalPage.certificates.file")}
            addLabel={t("portalPage.certificates.choose")}
            required={t("files.no_file")}
            most={1}
          />
          <DateField name="expiresOn" label={t("portalPage.certificates.expires")} />
          <SubmitButton variant="tertiary">{t("portalPage.certificates.send")}</SubmitButton>
        </Form>
      )}
    </CollapsibleCard>
  );
}
