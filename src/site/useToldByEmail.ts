import { showToast } from "@/kit/popups/toast";
import { useTraderLabels } from "./useTraderLabels";

/** The news of a change that emails a trader; where the email didn't go out, a toast says that instead. */
export function useToldByEmail() {
  const { t } = useTraderLabels();
  return function toldByEmail(isSent: boolean, news: string): string | undefined {
    if (isSent) return news;
    showToast(t("toasts.emailNotSent"), "warning");
    return undefined;
  };
}
