import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Callout } from "@/kit/status/Callout";
import { useSectionList } from "../frame/useSectionList";
import { useUpdateOpsweaveMe } from "../frame/overview-writes";

/** Tells those who are new at an event which departments are theirs, until they hide it. */
export function YoursNote() {
  const { t } = useTranslation("eventOps", { keyPrefix: "yours" });
  const format = useFormat();
  const { overview } = useSectionList();
  const save = useUpdateOpsweaveMe();
  const departments = overview?.me?.yours?.departments;
  if (!departments?.length) return null;
  return (
    <Callout onDismiss={() => save.start({ welcomeDismissed: true })} dismissLabel={t("dismiss")}>
      {t("departments", { names: format.and(departments) })}
    </Callout>
  );
}
