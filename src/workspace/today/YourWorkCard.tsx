/*
 * Shows the records somebody looks after as a card, with their number in a badge. The caller hands
 * over the items; RecentList gets them under an id made of kind and id, so a task 1 and a contract
 * 1 stay apart, and calls back to draw a row. With onOpenItem a row is a button that hands its
 * item back, without it the same content stands as plain text.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { kindLabel, type YourWorkItem } from "./my-work";
import { RecentList } from "./RecentList";

interface YourWorkCardProps {
  items: readonly YourWorkItem[];
  onOpenItem?: (item: YourWorkItem) => void;
}

/** What the user looks after. */
export function YourWorkCard({ items, onOpenItem }: YourWorkCardProps) {
  const { t } = useTranslation("eventOps", { keyPrefix: "work" });
  const format = useFormat();
  // Without items there is no card, not even its title. The hooks have to stay above this return,
  // as React needs them in the same order on every render.
  if (!items.length) return null;
  return (
    <Card
      icon="users"
      title={t("title")}
      aria-label={t("label")}
      addition={<Badge size="small" text={t("assigned", { number: items.length })} />}
      data-walkthrough="em-today-my-work"
    >
      <RecentList items={items.map((item) => ({ id: `${item.entityKind}:${item.entityId}`, item }))}>
        {({ item }) => {
          const { label, entityKind, assignedAt, note } = item;
          const kind = kindLabel(entityKind);
          // A note moves to a line of its own once there is a time to show; without assignedAt it
          // stands beside the badge instead, so it appears once either way.
          const content = (
            <span className="tw:min-w-0 tw:grow">
              <span className="tw:block tw:font-medium">{label}</span>
              <span className="tw:mt-0.5 tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1 tw:text-sm tw:text-ink-soft">
                <Badge size="small" text={kind} />
                {assignedAt ? t("assignedAt", { time: format.moment(assignedAt) }) : note}
              </span>
              {assignedAt && note && <span className="tw:block tw:text-sm tw:text-ink-soft">{note}</span>}
            </span>
          );
          // The content is hidden from screen readers here, which get one sentence instead; a null
          // note is filtered out so that no stray full stop is left.
          return onOpenItem ? (
            <button
              type="button"
              onClick={() => onOpenItem(item)}
              className="tw:-mx-2 tw:-my-1 tw:flex tw:w-[calc(100%+1rem)] tw:items-center tw:gap-3 tw:rounded-control tw:px-2 tw:py-1 tw:text-left tw:hover:bg-hover"
            >
              <span className="tw:sr-only">{[t("open", { label, kind }), note].filter(Boolean).join(". ")}</span>
              <span aria-hidden="true" className="tw:contents">
                {content}
              </span>
              <Icon name="arrow" size={16} className="tw:text-ink-faint" />
            </button>
          ) : (
            content
          );
        }}
      </RecentList>
    </Card>
  );
}
