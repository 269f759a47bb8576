/*
 * Fills the whole window with a maintenance message, using the caller's texts where given and
 * translated ones otherwise. It draws its own main element and removes the boot loader itself, so
 * it can stand without the frame around it.
 */
import { Wrench } from "lucide-react";
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { dismissBootLoader } from "../boot-loader";

/**
 * Empty title and message texts fall back like missing ones. The estimated time is shown exactly
 * as passed, and its paragraph is left out when empty.
 */
interface MaintenancePageProps {
  title?: string;
  message?: string;
  estimatedTime?: string;
}

export function MaintenancePage({ title, message, estimatedTime }: MaintenancePageProps) {
  const { t } = useTranslation();
  // Runs after the first draw, so the loader goes only once there is something to see beneath it.
  useEffect(dismissBootLoader, []);
  return (
    <main className="tw:grid tw:min-h-dvh tw:place-items-center tw:bg-accent-soft tw:p-4">
      <div className="tw:grid tw:max-w-150 tw:justify-items-center tw:gap-4 tw:rounded-panel tw:bg-surface/75 tw:p-6 tw:text-center tw:shadow-floating tw:md:p-12">
        <Wrench aria-hidden size={36} strokeWidth={1.5} className="tw:text-accent" />
        <h1 className="tw:text-2xl tw:font-semibold tw:tracking-tight">{title || t("maintenance.title")}</h1>
        <p className="tw:text-lg tw:text-balance tw:text-ink-soft">{message || t("maintenance.message")}</p>
        {estimatedTime && (
          <p className="tw:rounded-control tw:bg-accent-soft tw:px-4 tw:py-2">
            <b className="tw:font-semibold">{t("maintenance.estimatedCompletion")}</b> {estimatedTime}
          </p>
        )}
        <p className="tw:text-ink-faint">{t("maintenance.thankYou")}</p>
      </div>
    </main>
  );
}
