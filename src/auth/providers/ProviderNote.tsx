import { useTranslation } from "react-i18next";
import { isDesktop } from "@/kernel/desktop";
import { Callout } from "@/kit/status/Callout";

/** Below the button of another way to sign in: where to go on, or why it did not sign anybody in. */
export function ProviderNote({ isRunning, failure }: { isRunning: boolean; failure?: string }) {
  const { t } = useTranslation();
  if (isRunning && isDesktop())
    return (
      <output className="tw:mt-2 tw:block tw:text-center tw:text-sm tw:text-ink-soft">{t("continueInBrowser")}</output>
    );
  if (!failure) return null;
  return (
    <Callout role="alert" iconName="warning" className="tw:mt-2">
      <p>{failure}</p>
    </Callout>
  );
}
