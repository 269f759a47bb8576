import { useTranslation } from "react-i18next";
import { capitalised } from "@/kit/values/capitalised";

/** Names the assistant's jobs, and those that are newer than this page by the server's own word. */
export function useJobName() {
  const { t, i18n } = useTranslation("socialAssistant");
  return (job: string): string => {
    const key = `settings.jobs.${job}.title`;
    return i18n.exists(`socialAssistant:${key}`) ? t(key) : capitalised(job.replaceAll("_", " "));
  };
}
