/*
 * Offers one of two ways on, by whether the store holds a user. Someone signed in goes straight to
 * creating an event. A guest is sent to registration, with the current query string handed to
 * `withPostAuthNext` to build the link, and gets the line for those who already have an account
 * below it.
 */
import { useTranslation } from "react-i18next";
import { Link, useLocation } from "react-router";
import { AuthLayout } from "@/auth/AuthLayout";
import { AuthButton } from "@/auth/form/AuthForm";
import { withPostAuthNext } from "@/auth/post-auth-next";
import { AlreadySetUp } from "@/auth/sign-up/AlreadySetUp";
import { useDocumentTitle } from "@/kernel/document-title";
import { useAppSelector } from "@/kernel/store/store";

/** Stands in for starting an event without an account, and leads to the way that there is. */
export function GuestStartComingPage() {
  // The first namespace is the default: bare keys are looked up in `nav`, while `auth:signUp`
  // needs its prefix.
  const { t } = useTranslation(["nav", "auth"]);
  const { search } = useLocation();
  const isSignedIn = useAppSelector((state) => !!state.auth.user);
  useDocumentTitle(t("notHereYet.title"));
  return (
    <AuthLayout title={t("notHereYet.title")} subtitle={t("notHereYet.guestStart")}>
      {isSignedIn ? (
        <AuthButton as={Link} to="/events/new">
          {t("notHereYet.createEvent")}
        </AuthButton>
      ) : (
        <>
          <AuthButton as={Link} to={withPostAuthNext("/registration", search)}>
            {t("auth:signUp")}
          </AuthButton>
          <p className="tw:text-center tw:text-ink-soft">
            <AlreadySetUp />
          </p>
        </>
      )}
    </AuthLayout>
  );
}
