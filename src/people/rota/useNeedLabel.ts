import { useTranslation } from "react-i18next";

/** A document that somebody needs, with its state: "First-aid certificate (Missing)". */
export function useNeedLabel() {
  const { t } = useTranslation("eventStaffDocuments");
  return ({ title, state }: { title: string; state: string }) =>
    t("people.need", { title, state: t(`needs.${state}`, state) });
}
