import type { ReactNode } from "react";
import { RowMenu, type Actions } from "@/kit/actions/Actions";
import { NotedCell } from "@/kit/table/NotedCell";

interface PanelRowProps {
  name: string;
  /** Stands before the name, such as its colour. */
  mark?: ReactNode;
  notes?: (string | false | null | undefined)[];
  badge?: ReactNode;
  menu?: Actions | false;
  children?: ReactNode;
}

/** One record of a panel's list, with what can be done with it. */
export const PanelRow = ({ name, mark, notes = [], badge, menu, children }: PanelRowProps) => (
  <li className="tw:py-2.5">
    <div className="tw:flex tw:items-start tw:gap-2.5">
      {mark && <span className="tw:flex tw:h-5 tw:items-center">{mark}</span>}
      <div className="tw:min-w-0 tw:grow">
        <NotedCell notes={notes}>
          <span className="tw:font-medium">{name}</span>
        </NotedCell>
      </div>
      {badge}
      {menu && <RowMenu name={name} actions={menu} />}
    </div>
    {children}
  </li>
);
