import { useTranslation } from "react-i18next";
import { number, optional, record, text, type Infer } from "@/kernel/api/record";

/** What helps to decide on a request, such as how many passes its group has left. */
export const ApprovalFact = record({ key: text, tone: text, count: optional(number) });
export type ApprovalFact = Infer<typeof ApprovalFact>;

/** The words of a fact; none for one that is unknown here. */
export function useFactLabel(): (fact: ApprovalFact) => string {
  const { t } = useTranslation("eventApprovals");
  return ({ key, count }) => t(`facts.${key}`, { count: count ?? 0, defaultValue: "" });
}
