import { trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { readRecord } from "@/kernel/api/loose-values";
import { contentOf, parse, record } from "@/kernel/api/record";
import { showToast } from "@/kit/popups/toast";
import { useTraderLabels } from "../useTraderLabels";

const Emailed = record({ emailSent: trueUnlessDenied });

/** Whether the email of a change went out, by its answer. One that doesn't say, or has no body, means so. */
export const wasEmailSent = ({ data }: { data: unknown }): boolean =>
  parse(Emailed, readRecord(contentOf(data))).emailSent;

/** The news of a change that emails a trader; where the email didn't go out, a toast says that instead. */
export function useToldByEmail() {
  const { t } = useTraderLabels();
  return function toldByEmail(isSent: boolean, news: string): string | undefined {
    if (isSent) return news;
    showToast(t("toasts.emailNotSent"), "warning");
    return undefined;
  };
}
