/*
 * Shows the translated text for recorded feedback inside an `AuthNotice`.
 */
import { useTranslation } from "react-i18next";
import { AuthNotice } from "@/auth/AuthNotice";

export function FeedbackRecorded() {
  const { t } = useTranslation();
  return <AuthNotice>{t("dashboardFeedback.chat.recorded")}</AuthNotice>;
}
