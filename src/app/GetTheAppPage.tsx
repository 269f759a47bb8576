/*
 * Sorts visitors three ways by two checks of the device. Where no app can be offered, they go to
 * the home page; a phone with a known platform is sent to its store; everyone else gets the panel
 * and a button to the dashboard. The badges drawn for a phone remain as a way to the store if the
 * redirect doesn't take the visitor there.
 */
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { Link, Navigate } from "react-router";
import { AuthLayout } from "@/auth/AuthLayout";
import { dismissBootLoader } from "@/kernel/boot-loader";
import { canOfferMobileApp, detectPhonePlatform } from "@/kernel/device";
import { useDocumentTitle } from "@/kernel/document-title";
import { storeUrlFor } from "@/kernel/frame/get-app/app-offer";
import { GetTheAppPanel } from "@/kernel/frame/get-app/GetTheAppPanel";
import { StoreBadges } from "@/kernel/frame/get-app/StoreBadges";
import { Button } from "@/kit/actions/Button";

/** Where the QR code leads: a phone goes straight on to its store. */
export function GetTheAppPage() {
  const { t } = useTranslation("getTheApp");
  const isOffered = canOfferMobileApp();
  const platform = detectPhonePlatform();
  useDocumentTitle(t("getTheApp"));
  // The loader goes in each of the cases. `replace` leaves no history entry for this page, so Back
  // from the store's page doesn't land here and redirect again.
  useEffect(() => {
    dismissBootLoader();
    if (isOffered && platform) location.replace(storeUrlFor(platform));
  }, [isOffered, platform]);

  if (!isOffered) return <Navigate to="/" replace />;
  return (
    <AuthLayout title={t("dialogTitle")}>
      {platform ? (
        <>
          <p className="tw:text-center">{t("openingStore")}</p>
          <StoreBadges platform={platform} className="tw:justify-center" />
        </>
      ) : (
        <>
          <GetTheAppPanel />
          <Button as={Link} to="/" variant="tertiary" fullWidth>
            {t("goToDashboard")}
          </Button>
        </>
      )}
    </AuthLayout>
  );
}
