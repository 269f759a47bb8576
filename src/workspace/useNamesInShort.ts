/*
 * Shortens a list of names for use in a sentence.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { comma } from "@/kit/values/sentences";

/** "Ada Birch, Kwame Asante and 7 others" */
export function useNamesInShort() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "stays" });
  const format = useFormat();
  return (names: string[], most = 5): string => {
    // Nine names with `most` at 5 give 4 others; five names give 0, so all are written out.
    const count = names.length - most;
    return count > 0 ? t("andOthers", { names: names.slice(0, most).join(comma()), count }) : format.and(names);
  };
}
