import { Callout } from "@/kit/status/Callout";
import { useHireListsFormat } from "../useHireListsFormat";
import { hasItems, type HireLine, type HirePackage } from "./hire";
import type { HireActOption } from "./useHireActs";

interface ItemsAgainProps {
  lines: readonly HireLine[];
  items: readonly Pick<HirePackage["items"][number], "list" | "name">[];
  /** Those about to get the items. */
  acts: readonly HireActOption[];
}

/** Says which acts have the items already, as when they are added for a new act and everybody is ticked once more. */
export function ItemsAgain({ lines, items, acts }: ItemsAgainProps) {
  const { t, format } = useHireListsFormat();
  const again = acts.filter(({ id }) => hasItems(lines, items, id)).map(({ name }) => name);
  return again.length > 0 && <Callout iconName="warning">{t("packages.again", { names: format.and(again) })}</Callout>;
}
