/*
 * Leads to the sign-in page with the current query handed to withPostAuthNext; a given e-mail
 * travels in router state, which keeps it out of the URL.
 */
import { useTranslation } from "react-i18next";
import { useLocation } from "react-router";
import { sentenceGap } from "@/kit/values/sentences";
import { AuthLink } from "../page/AuthLink";
import { withPostAuthNext } from "../post-auth-next";

/** The way from sign-up to sign-in. */
export function AlreadySetUp({ label = "login", email }: { label?: string; email?: string }) {
  const { t } = useTranslation("auth");
  const { search } = useLocation();
  return (
    <>
      {t("newSignup.alreadySetUp")}
      {sentenceGap()}
      <AuthLink to={withPostAuthNext("/signin", search)} state={{ email }}>
        {t(label)}
      </AuthLink>
    </>
  );
}
