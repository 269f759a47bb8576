/*
 * Offers a button for booking a call, if there is a user and a booking script is configured. The
 * booking code is loaded at the click, and a failure to load it or to book ends in the same alert.
 */
import { useTranslation } from "react-i18next";
import { Icon } from "@/kit/icons/Icon";
import { appConfig } from "../../config";
import { useAppSelector } from "../../store/store";
import { SidebarButton } from "./SidebarButton";

export function OnboardingCallButton({ collapsed }: { collapsed: boolean }) {
  const { t } = useTranslation();
  const user = useAppSelector((state) => state.auth.user);
  if (!user || !appConfig.MEETING_BOOKING_SCRIPT) return null;
  return (
    <SidebarButton
      icon={<Icon name="phone-call" size={18} />}
      label={t("bookTrainingDesktop")}
      collapsed={collapsed}
      onClick={() =>
        void import("./meeting-booking")
          .then(({ bookOnboardingCall }) => bookOnboardingCall(user))
          .catch(() => alert(t("bookingUnavailable")))
      }
    />
  );
}
