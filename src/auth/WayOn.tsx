import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useAppSelector } from "@/kernel/store/store";
import { AuthButton } from "./AuthForm";

/** The way on from a link that leads no further: another try where that may help, else into the dashboard. */
export function WayOn({ onRetry }: { onRetry?: false | (() => void) }) {
  const { t } = useTranslation("auth");
  const isSignedIn = useAppSelector((state) => !!state.auth.user);
  if (onRetry) return <AuthButton onClick={onRetry}>{t("common:tryAgain")}</AuthButton>;
  return (
    <AuthButton as={Link} to={isSignedIn ? "/" : "/signin"}>
      {t(isSignedIn ? "confirmInvitationPage.toDashboard" : "signIn")}
    </AuthButton>
  );
}
