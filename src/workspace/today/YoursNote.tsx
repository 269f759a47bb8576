import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Callout } from "@/kit/status/Callout";
import { useSectionList } from "../frame/useSectionList";
import { useUpdateOpsweaveMe } from "../frame/overview-writes";

/** Tells those who are new at an event what is theirs there, until they hide it. */
export function YoursNote() {
  const { t } = useTranslation("eventOps", { keyPrefix: "yours" });
  const format = useFormat();
  const { overview } = useSectionList();
  const save = useUpdateOpsweaveMe();
  const { taskCount = 0, departments = [], stages = [] } = overview?.me?.yours ?? {};
  const lines = [
    taskCount > 0 && t("tasks", { count: taskCount }),
    departments.length > 0 && t("departments", { names: format.and(departments) }),
    stages.length > 0 && t("stages", { names: format.and(stages) }),
  ].filter((line) => line !== false);
  if (!lines.length) return null;
  return (
    <Callout onDismiss={() => save.start({ welcomeDismissed: true })} dismissLabel={t("dismiss")}>
      <strong className="tw:font-medium">{t("title")}</strong>
      {lines.map((line) => (
        <span key={line} className="tw:block">
          {line}
        </span>
      ))}
    </Callout>
  );
}
