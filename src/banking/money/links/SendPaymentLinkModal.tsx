/*
 * Asks for one email address and sends the payment link to it. The form checks the address before
 * submit, then send posts it through useBankingWrite, which gets the words for success and for
 * failure from here.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { TextField } from "@/kit/form/TextField";
import { isValidEmail } from "@/kit/values/email-address";
import { useBankingWrite } from "../../useBankingWrite";
import { linkFailureText, sendPaymentLink, type PaymentLink } from "./payment-link";

interface Props {
  brandId: string;
  link: PaymentLink;
  onClose: () => void;
}

export function SendPaymentLinkModal({ brandId, link, onClose }: Props) {
  const { t } = useTranslation("vaultMoney", { keyPrefix: "links.send" });
  const send = useBankingWrite({
    brandId,
    creates: "vpls",
    // The id belongs in it, because the same address can be sent two different links, and those
    // are separate sends.
    identity: (email: string) => [link.id, email],
    write: (email: string, attempt) => sendPaymentLink(brandId, link, email, attempt),
    success: (_, email) => t("done", { email }),
    failure: linkFailureText(t("errorFailed")),
  });
  // The address is trimmed both in the check and on submit, so spaces around a pasted address
  // neither fail it nor get sent.
  return (
    <FormDialog
      size="sm"
      title={t("title")}
      submitLabel={t("submit")}
      draftName={false}
      initialValues={{ email: "" }}
      onSubmit={({ email }) => send(email.trim())}
      onClose={onClose}
    >
      <p>{t("body", { title: link.title })}</p>
      <TextField
        name="email"
        type="email"
        label={t("emailLabel")}
        placeholder={t("emailPlaceholder")}
        required={t("emailInvalid")}
        check={(email) => !isValidEmail(email.trim()) && t("emailInvalid")}
        isFirst
      />
    </FormDialog>
  );
}
