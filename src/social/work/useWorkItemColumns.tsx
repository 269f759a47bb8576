/*
 * Describes the four columns of the work list and how a `WorkItem` fills their cells. The first
 * joins the title with notes on kind, account and time, for which it looks up the item's account
 * among those of the brand. The address may name one item by `work_item_id`; its title is marked
 * and scrolled to. Signals and person are left to the components of the cells.
 */
import { useEffect, useRef } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import type { DataTableColumn } from "@/kit/table/column";
import { NotedCell } from "@/kit/table/NotedCell";
import { parseUtc } from "@/kit/values/parse-utc";
import { readPositiveIdParam } from "../frame/focused-item";
import { platformKey, shortAccountName, useSocialAccounts } from "../accounts/social-accounts";
import { PRIORITY_BADGES, WorkItemPerson, WorkItemSignals } from "./work-item-cells";
import { isKnownKind, type WorkItem } from "./work-items";

export function useWorkItemColumns(brandId: string): DataTableColumn<WorkItem>[] {
  const { t } = useTranslation("socialWork");
  const { t: social } = useTranslation("social");
  const format = useFormat();
  const { data: accounts } = useSocialAccounts(brandId);
  const [address] = useSearchParams();
  // Compared with `Number(item.id)` below, because this is a number and the item's id needn't be.
  const focused = readPositiveIdParam(address, "work_item_id");
  return [
    {
      key: "title",
      title: t("columns.item"),
      width: "minmax(220px, 3fr)",
      isPrimaryTextColor: true,
      render(item) {
        // Undefined until the accounts have loaded, or if the item's account isn't among them;
        // both account notes are then left out. A kind that this page doesn't know has no label
        // and is left out too.
        const account = accounts?.find(({ id }) => id === item.accountId);
        return (
          <NotedCell
            notes={[
              isKnownKind(item.kind) && t(`kinds.${item.kind}`),
              account && shortAccountName(account, social),
              account && social(platformKey(account.platform)),
              item.status === "snoozed" && item.snoozedUntil
                ? t("snoozedUntil", { time: format.moment(item.snoozedUntil) })
                : item.createdAt && format.relative(item.createdAt),
            ]}
          >
            <ItemTitle title={item.title || t("untitled")} isFocused={Number(item.id) === focused} />
          </NotedCell>
        );
      },
    },
    {
      key: "priority",
      title: t("columns.priority"),
      width: "90px",
      isMobileSummary: true,
      // Overdue is worked out against the clock at each render, and only for open items: one that
      // is snoozed or done shows no badge even if `dueAt` has passed. An empty `dueAt` stops the
      // test before it is parsed.
      render: ({ priority, status, dueAt }) => (
        <span className="tw:flex tw:flex-wrap tw:gap-1">
          <Badge size="small" variant={PRIORITY_BADGES[priority]} text={t(`priority.${priority}`)} />
          {status === "open" && dueAt && parseUtc(dueAt) < new Date() && (
            <Badge size="small" variant="danger" text={t("overdue")} />
          )}
        </span>
      ),
    },
    {
      key: "prioritySignals",
      title: t("columns.signals"),
      width: "minmax(130px, 1fr)",
      render: (item) => <WorkItemSignals item={item} />,
    },
    {
      key: "assignee",
      title: t("columns.person"),
      width: "minmax(150px, 1fr)",
      render: (item) => <WorkItemPerson item={item} />,
    },
  ];
}

/** The item that the address names comes into view and stands out. */
function ItemTitle({ title, isFocused }: { title: string; isFocused: boolean }) {
  const element = useRef<HTMLSpanElement>(null);
  // Runs when the title appears or `isFocused` changes, not at every render, so a refresh of the
  // list doesn't pull the user back to the item.
  useEffect(() => {
    if (isFocused) element.current?.scrollIntoView({ block: "center" });
  }, [isFocused]);
  return (
    <span ref={element} className="tw:line-clamp-2">
      {isFocused ? <mark className="tw:bg-accent-soft tw:text-inherit">{title}</mark> : title}
    </span>
  );
}
