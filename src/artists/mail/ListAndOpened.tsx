import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { Button } from "@/kit/actions/Button";
import { useWindowWidth } from "@/kit/browser/useWindowWidth";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";

interface ListAndOpenedProps<Row> {
  rows: Row[];
  /** The parameter of the address that names the open one. */
  name: string;
  label: string;
  walkthroughId?: string;
  list: (openId: string | undefined, open: (id: string) => void) => ReactNode;
  children: (row: Row) => ReactNode;
}

/** A list beside what is open in it. Where there is no room for both, one after the other. */
export function ListAndOpened<Row extends { id: string }>(props: ListAndOpenedProps<Row>) {
  const { rows, name, label, walkthroughId, list, children } = props;
  const { t } = useTranslation();
  const opened = useOpenRecord(name);
  const hasRoom = useWindowWidth((width) => width >= 1280);
  // What comes in on top doesn't take the place of what somebody reads or answers.
  const [firstId, setFirstId] = useState(rows[0]?.id);
  const first = rows.find(({ id }) => id === firstId) ?? rows[0];
  if (first?.id !== firstId) setFirstId(first?.id);
  const row = rows.find(({ id }) => id === opened.id) ?? (hasRoom ? first : undefined);
  return (
    <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-4 tw:xl:grid-cols-[min(20rem,40%)_minmax(0,1fr)]">
      <SurfaceCard
        as="section"
        aria-label={label}
        data-walkthrough={walkthroughId}
        className={cn("tw:overflow-hidden tw:p-0 tw:md:p-0", row && "tw:max-xl:hidden")}
      >
        {list(row?.id, opened.open)}
      </SurfaceCard>
      {row && (
        <div key={row.id} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
          <Button
            variant="ghost"
            size="sm"
            className="tw:-ml-3 tw:self-start tw:xl:hidden"
            startIcon={<Icon name="chevron-left" size={16} />}
            onClick={opened.close}
          >
            {t("back")}
          </Button>
          {children(row)}
        </div>
      )}
    </div>
  );
}
