/*
 * Confirms a deleted account, but only when the navigation here carried ACCOUNT_DELETED as its
 * state; any other visit is sent to the root, replacing this history entry.
 */
import { useTranslation } from "react-i18next";
import { Link, Navigate, useLocation } from "react-router";
import { AuthLayout } from "@/auth/AuthLayout";
import { AuthButton } from "@/auth/form/AuthForm";
import { useDocumentTitle } from "@/kernel/document-title";
import { ACCOUNT_DELETED } from "../account";

export function AccountDeletedPage() {
  const { t } = useTranslation("auth", { keyPrefix: "accountDeletion.done" });
  // Must stay above the early return, as hooks have to run in the same order on each render.
  useDocumentTitle(t("title"));
  // A link to this page must not tell anybody that their account is gone.
  if (useLocation().state !== ACCOUNT_DELETED) return <Navigate to="/" replace />;
  return (
    <AuthLayout title={t("title")} subtitle={t("text")}>
      <AuthButton as={Link} to="/signin" variant="tertiary">
        {t("toSignIn")}
      </AuthButton>
    </AuthLayout>
  );
}
