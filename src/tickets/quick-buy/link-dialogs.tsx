/*
 * Shows, shares and deletes a single quick-buy link. The address with its copy button is used both
 * in the table of links and under the QR code. The QR dialog loads an image to look at, while its
 * download buttons make separate requests in the chosen format. Deleting goes through a form
 * dialog without fields, and then refreshes the brand's links so that the row disappears.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { LoadState } from "@/kit/status/LoadState";
import { Spinner } from "@/kit/status/Spinner";
import { useTargetText } from "./link-targets";
import type { QuickBuyLink } from "./quick-buy-link";
import { deleteLink, downloadQr, linksPath, qrImageQuery, type QrFormat } from "./quick-buy-service";

interface Props {
  brandId: string;
  link: QuickBuyLink;
  onClose: () => void;
}

/**
 * A long address is cut off on screen, but the button copies it whole.
 */
export function LinkAddress({ link }: { link: QuickBuyLink }) {
  const { t } = useTranslation("quickBuyLinks", { keyPrefix: "list" });
  return (
    <span className="tw:flex tw:max-w-full tw:min-w-0 tw:items-center tw:gap-2">
      <span className="tw:truncate">{link.publicUrl}</span>
      <Clipboard
        text={link.publicUrl}
        tooltipText={t("copyLink")}
        copiedTooltipText={t("copied")}
        className="tw:shrink-0"
      />
    </span>
  );
}

export function QuickBuyLinkQrModal({ brandId, link, onClose }: Props) {
  const { t } = useTranslation("quickBuyLinks", { keyPrefix: "qrModal" });
  const target = useTargetText(link);
  const image = useQuery(qrImageQuery(brandId, link.id));
  // Nothing is refreshed afterwards, as a download leaves the links as they are. Failures get
  // their own message here.
  const download = useWrite({
    write: (format: QrFormat) => downloadQr(brandId, link, format),
    failure: () => t("downloadFailed"),
  });
  // Compares the format being fetched with the button's own, so the spinner appears on the button
  // that was pressed and not on both.
  const button = (format: QrFormat, label: string) => (
    <Button
      variant={format === "png" ? "primary" : "tertiary"}
      isLoading={download.pendingInput === format}
      onClick={() => download.start(format)}
    >
      {label}
    </Button>
  );
  // The image's box has a minimum height equal to the image's, which keeps the dialog from jumping
  // when the code replaces the spinner.
  return (
    <BaseModal
      isOpen
      size="md"
      title={t("title")}
      onClose={onClose}
      actions={
        <>
          {button("svg", t("downloadSvg"))}
          {button("png", t("downloadPng"))}
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:items-center tw:gap-3 tw:text-center">
        <p className="tw:text-ink-soft">{t("description", { target })}</p>
        <div className="tw:grid tw:min-h-60 tw:place-items-center">
          <LoadState of={image} failedTitle={t("error")} loading={<Spinner size={24} />}>
            {(src) => <img src={src} alt={t("imageAlt")} className="tw:size-60" />}
          </LoadState>
        </div>
        <LinkAddress link={link} />
      </div>
    </BaseModal>
  );
}

export function QuickBuyLinkDeleteModal({ brandId, link, onClose }: Props) {
  const { t } = useTranslation("quickBuyLinks");
  const target = useTargetText(link);
  const remove = useWrite({
    // The dialog submits its form values, which are empty here and ignored; the link to delete
    // comes from the props.
    write: (_: object) => deleteLink(brandId, link.id),
    refreshes: { path: linksPath(brandId) },
    success: t("toast.deleted"),
  });
  // Names the link by its label, or by what it sells when it has none, so that the user can tell
  // which one is about to go.
  return (
    <FormDialog
      title={t("deleteModal.title")}
      size="sm"
      tone="danger"
      initialValues={{}}
      submitLabel={t("deleteModal.confirm")}
      onSubmit={remove}
      onClose={onClose}
    >
      <p>
        {t("deleteModal.body")} <strong>{link.label || target}</strong>?
      </p>
    </FormDialog>
  );
}
