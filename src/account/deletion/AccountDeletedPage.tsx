import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { Link, Navigate, useLocation } from "react-router";
import { AuthLayout } from "@/auth/AuthLayout";
import { AuthButton } from "@/auth/AuthForm";
import { useDocumentTitle } from "@/kernel/document-title";
import { LOGOUT } from "@/kernel/session/session-actions";
import { useAppDispatch, useAppSelector } from "@/kernel/store/store";

/** Follows a deletion, with the id of the deleted user as the history entry's state. */
export function AccountDeletedPage() {
  const { t } = useTranslation("auth", { keyPrefix: "accountDeletion.done" });
  useDocumentTitle(t("title"));
  const dispatch = useAppDispatch();
  const deletedId: unknown = useLocation().state;
  const userId = useAppSelector((state) => state.auth.realUser?.id);
  const isStillSignedIn = !!userId && userId === deletedId;
  useEffect(() => {
    if (isStillSignedIn) void dispatch(LOGOUT({ serverSessionEnded: true }));
  }, [isStillSignedIn, dispatch]);

  // Neither a link nor going back may tell somebody else that their account is gone.
  if (!deletedId || (userId && !isStillSignedIn)) return <Navigate to="/" replace />;
  return (
    <AuthLayout title={t("title")} subtitle={t("text")}>
      <AuthButton as={Link} to="/signin" variant="tertiary">
        {t("toSignIn")}
      </AuthButton>
    </AuthLayout>
  );
}
