/*
 * Shows the address of a desk link right after it was made, as a QR code, as text to copy and as a
 * link to open. Whether the dialog is there depends on the link it is given, and the caller closes
 * it by clearing that value. When the link comes without a usable address, a warning takes the
 * place of the address, with an offer to renew if the caller supports it.
 */
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { QrCode } from "@/kit/display/QrCode";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { toWebAddress } from "@/kit/values/web-address";
import type { DeskLinkMade } from "./desk-links";
import { useDesksLabels } from "./useDesksLabels";

interface DeskLinkAddressModalProps {
  /** It is open while there is one. */
  made: DeskLinkMade | null | undefined;
  onClose: () => void;
  /**
   * Called with the link on show when its address is missing. Without this callback only the
   * warning is shown.
   */
  onRenew?: (made: DeskLinkMade) => unknown;
}

/** The address of a link that was just made, which nothing tells again. */
export function DeskLinkAddressModal({ made, onClose, onRenew }: DeskLinkAddressModalProps) {
  const { t, kindLabel, dateTimeLabel } = useDesksLabels();
  // Stands after the hook, since React needs the same hooks to run on each render, whether or not
  // there is a link.
  if (!made) return null;
  const { name, deskKind, expiresAt } = made.link;
  // An empty result here chooses the warning below, so the QR code, the copy button and the anchor
  // work only with an address that came through this conversion.
  const address = toWebAddress(made.url);
  return (
    <BaseModal
      isOpen
      title={t("address.title", { name })}
      onClose={onClose}
      actions={<Button onClick={onClose}>{t("address.done")}</Button>}
    >
      {address ? (
        <div className="tw:flex tw:flex-col tw:items-center tw:gap-4" data-walkthrough="em-desks-address">
          <p className="tw:self-start">
            {t("address.body", { desk: kindLabel(deskKind), until: dateTimeLabel(expiresAt) })}
          </p>
          <QrCode value={address} size={200} ariaLabel={t("address.qr", { name })} />
          <div className="tw:flex tw:max-w-full tw:items-center tw:gap-3">
            <span className="tw:min-w-0 tw:wrap-anywhere">{address}</span>
            <Clipboard text={address} ariaLabel={t("address.copy")} tooltipText={t("address.copy")} />
          </div>
          <Button
            as="a"
            href={address}
            target="_blank"
            rel="noopener noreferrer"
            variant="tertiary"
            startIcon={<Icon name="export-arrow" size={16} />}
          >
            {t("address.open")}
          </Button>
          <Callout>{t("address.once")}</Callout>
        </div>
      ) : (
        <div className="tw:flex tw:flex-col tw:items-start tw:gap-4">
          <Callout iconName="warning">{t("address.alreadyMade")}</Callout>
          {onRenew && (
            <Button variant="tertiary" onClick={() => onRenew(made)} data-confirms>
              {t("links.renew")}
            </Button>
          )}
        </div>
      )}
    </BaseModal>
  );
}
