import { useTranslation } from "react-i18next";
import { AuthLinkButton } from "../AuthLinkButton";
import { PasswordField } from "../fields";

/** The password of a sign-in. The way out for a forgotten one stands by its label, but after it for the keyboard. */
export function SignInPassword({ isFirst, onForgot }: { isFirst: boolean; onForgot: () => void }) {
  const { t } = useTranslation("auth");
  return (
    <div className="tw:relative">
      <PasswordField
        isFirst={isFirst}
        name="password"
        label={t("passwordLabel")}
        placeholder={t("newSignin.passwordPlaceholder")}
        autoComplete="current-password"
      />
      <AuthLinkButton className="tw:absolute tw:top-0 tw:right-0 tw:text-sm" onClick={onForgot}>
        {t("forgotPassword")}
      </AuthLinkButton>
    </div>
  );
}
