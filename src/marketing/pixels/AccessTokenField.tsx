/*
 * Draws the password field for a pixel's access token. Its hint says that a token is saved, or
 * else explains tokens and links to Meta's guide.
 */
import { useTranslation } from "react-i18next";
import { TextField } from "@/kit/form/TextField";
import { fullStop, sentenceGap } from "@/kit/values/sentences";

const ABOUT_TOKENS = "https://developers.facebook.com/docs/facebook-login/guides/access-tokens";

interface AccessTokenFieldProps {
  name: string;
  /** The pixel has a token already, which is never shown. */
  isSaved?: boolean;
  className?: string;
}

/**
 * `isSaved` is taken out here because it only picks the hint; the rest goes to `TextField`
 * untouched.
 */
export function AccessTokenField({ isSaved, ...field }: AccessTokenFieldProps) {
  const { t } = useTranslation("events");
  const explanation = (
    <>
      {t("ticketAdvancedOptions.accessTokenTooltip")}
      {sentenceGap()}
      <a href={ABOUT_TOKENS} target="_blank" rel="noreferrer" className="tw:link">
        {t("common:here")}
      </a>
      {fullStop()}
    </>
  );
  // "new-password" asks the browser not to offer a stored login.
  return (
    <TextField
      {...field}
      type="password"
      autoComplete="new-password"
      label={t("ticketAdvancedOptions.columnAccessToken")}
      hint={isSaved ? t("ticketAdvancedOptions.accessTokenSavedPlaceholder") : explanation}
    />
  );
}
