/*
 * Shows a contract with its status, text and signatures and, while it can be signed, the form to
 * sign it and a button to decline. Sending is left to the parent's callbacks. The document's
 * digest ties the form to one text: when it changes, the form starts afresh and a warning tells
 * the reader.
 */
import { useState } from "react";
import { ContractSignForm, type ContractSigning } from "@/artists/ContractSignForm";
import { ContractText } from "@/artists/ContractText";
import { useContractsLabels } from "@/artists/useContractsLabels";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Callout } from "@/kit/status/Callout";
import { laterDialog } from "../later-dialog";
import type { SignedContract } from "./signed-contract";

const ReasonDialog = laterDialog(async () => (await import("@/kernel/form/ReasonDialog")).ReasonDialog);

interface ContractSigningCardProps {
  contract: SignedContract;
  /**
   * The fallback for when the document gives no organiser name.
   */
  organiserName: string;
  isDownloading?: boolean;
  /**
   * Has to reject when signing fails, as the card keeps the typed name only then.
   */
  onSign: (signing: ContractSigning) => Promise<unknown>;
  onDecline: (reason: string) => Promise<unknown>;
  /** Left out where the signed copy can't be had. */
  onDownload?: () => void;
}

/** A contract to read, and then to sign or to decline. */
export function ContractSigningCard(props: ContractSigningCardProps) {
  const { contract, organiserName: organiser, isDownloading, onSign, onDecline, onDownload } = props;
  const { t, when } = useContractsLabels();
  const { id, title, status, canSign, documentSha256: digest, document } = contract;
  // Keeps the digest of the first render, because there is no setter. If the digest goes from `a`
  // to `b`, the warning shows; if it returns to `a`, the warning goes.
  const [firstDigest] = useState(digest);
  // The form's default name, empty until a signing has failed.
  const [signer, setSigner] = useState("");
  // The dialog also needs `canSign`, so it closes when a refreshed contract can no longer be
  // signed, even while this is still true.
  const [isDeclining, setDeclining] = useState(false);

  async function sign(signing: ContractSigning) {
    try {
      await onSign(signing);
    } catch (failure) {
      // The form may be a new one by now, for a changed document.
      setSigner(signing.signerName);
      // Thrown on so that the form learns of the failure too; swallowed here, it would look like a
      // success.
      throw failure;
    }
  }
  // Any party but `counterparty` is taken for the organiser. The counterparty's name comes from
  // the document alone and is empty without one.
  const partyOf = (party: string) =>
    party === "counterparty" ? (document?.counterpartyName ?? "") : (document?.organiserName ?? organiser);
  return (
    <SurfaceCard as="article" aria-label={title} className="tw:flex tw:flex-col tw:gap-5">
      <StatusBadge
        status={status}
        texts="eventContracts:signing.status"
        exceptions={{ sent: "pending", counterparty_signed: "success" }}
        className="tw:self-start"
      />
      {canSign && digest !== firstDigest && (
        <Callout role="alert" iconName="warning">
          {t("signing.changed")}
        </Callout>
      )}
      <ContractText {...contract} />
      {contract.signatures.map(({ party, name, at }) => (
        <p key={party} className="tw:wrap-anywhere">
          {t("drawer.signedByThem", { name, party: partyOf(party), when: when(at) })}
        </p>
      ))}
      {canSign && (
        <div className="tw:flex tw:flex-col tw:gap-3 tw:border-t tw:border-line tw:pt-5">
          <ContractSignForm
            // What was agreed to is this document and no other.
            key={digest}
            nameFieldId={`contract-signer-name-${id}`}
            defaultName={signer}
            consentText={t("sign.consent")}
            signLabel={t("countersign.confirm")}
            onSign={sign}
          />
          <Button variant="tertiary" fitContent onClick={() => setDeclining(true)}>
            {t("signing.decline")}
          </Button>
        </div>
      )}
      {contract.hasSignedCopy && onDownload && (
        <Button
          variant="tertiary"
          fitContent
          startIcon={<Icon name="download" size={16} />}
          isLoading={isDownloading}
          onClick={onDownload}
        >
          {t("drawer.signedCopy")}
        </Button>
      )}
      <ReasonDialog
        isOpen={canSign && isDeclining}
        title={t("signing.declineTitle")}
        body={t("signing.declineBody", { organiser })}
        label={t("signing.declineReason")}
        confirmLabel={t("signing.decline")}
        onClose={() => setDeclining(false)}
        onConfirm={onDecline}
      />
    </SurfaceCard>
  );
}
