import { useTranslation } from "react-i18next";
import { Callout } from "@/kit/Callout";

export function FeedbackRecorded() {
  const { t } = useTranslation();
  return (
    <Callout iconName="tick-circle" role="status">
      {t("dashboardFeedback.chat.recorded")}
    </Callout>
  );
}
