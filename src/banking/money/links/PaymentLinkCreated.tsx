/*
 * Confirms a link that was just made, with its title and what it asks for, and offers what can be
 * done with it next. Nothing is fetched or kept here: the link comes from the caller, and sending
 * and closing go back to it.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { askedAmountOf, copyLink, type PaymentLink } from "./payment-link";

interface Props {
  link: PaymentLink;
  /**
   * Called only from a button that is shown when the link has a url and its canSend is set.
   */
  onSend: () => void;
  onClose: () => void;
}

export function PaymentLinkCreated({ link, onSend, onClose }: Props) {
  const { t } = useTranslation("vaultMoney", { keyPrefix: "links" });
  // A link can arrive without an address, or with one that isn't a web address; url is then null,
  // and a line of text takes the place of the address and of the buttons to copy, open and send.
  return (
    <BaseModal
      isOpen
      title={t("create.doneHeading")}
      onClose={onClose}
      actions={<Button onClick={onClose}>{t("create.done")}</Button>}
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <Callout iconName="tick-circle">
          <strong>{t("create.doneTitle")}</strong>
          <p>{t("create.doneBody", { title: link.title, amount: askedAmountOf(link) })}</p>
        </Callout>
        {link.url ? (
          <>
            <p className="tw:rounded-control tw:border tw:border-line tw:p-3 tw:font-mono tw:text-sm tw:wrap-anywhere">
              {link.url}
            </p>
            <div className="tw:flex tw:flex-wrap tw:gap-2">
              <Button variant="tertiary" startIcon={<Icon name="copy" />} onClick={() => void copyLink(link)}>
                {t("copy")}
              </Button>
              <Button
                as="a"
                href={link.url}
                target="_blank"
                rel="noopener noreferrer"
                variant="tertiary"
                startIcon={<Icon name="link" />}
              >
                {t("open")}
              </Button>
              {link.canSend && (
                <Button variant="tertiary" startIcon={<Icon name="send" />} onClick={onSend}>
                  {t("send.open")}
                </Button>
              )}
            </div>
          </>
        ) : (
          <p>{t("create.urlPending")}</p>
        )}
      </div>
    </BaseModal>
  );
}
