/*
 * Merges a table's own row actions with a row menu into one function from row to list, and draws
 * such a list as small buttons and ready-made nodes.
 */
import { useMemo, type ReactNode } from "react";
import { RowMenu, type Actions } from "../actions/Actions";
import { Button, type ButtonProps } from "../actions/Button";
import { cn } from "../cn";

export type RowAction<Row> =
  | {
      type: "button";
      content?: ReactNode;
      /**
       * Spread over the default variant and size, so it can replace both. The click handler is set
       * after the spread and receives the row.
       */
      buttonProps?: Omit<ButtonProps, "onClick" | "children">;
      /**
       * Left out means visible. Entries of type "node" have no such test and stay in the list.
       */
      isVisible?: (row: Row) => boolean;
      onClick: (row: Row) => void;
    }
  | { type: "node"; content: ReactNode };

type ActionsOf<Row> = (row: Row) => readonly RowAction<Row>[];

/** A row's buttons, then its menu. */
export function useRowActions<Row>({
  getRowActions,
  rowMenu,
}: {
  getRowActions?: ActionsOf<Row>;
  rowMenu?: (row: Row) => Actions;
}): ActionsOf<Row> | undefined {
  // The result keeps its identity only while both inputs keep theirs, so functions written inline
  // by the caller give a new one on each render.
  return useMemo(() => {
    // Passes undefined through as well, so the caller can still tell that there are no actions at
    // all.
    if (!rowMenu) return getRowActions;
    return (row) => [...(getRowActions?.(row) ?? []), { type: "node", content: <RowMenu actions={rowMenu(row)} /> }];
  }, [getRowActions, rowMenu]);
}

interface RowActionsProps<Row> {
  actions: readonly RowAction<Row>[];
  row: Row;
  className?: string;
}

export function RowActions<Row>({ actions, row, className }: RowActionsProps<Row>) {
  const shown = actions.filter((action) => action.type === "node" || (action.isVisible?.(row) ?? true));
  if (shown.length === 0) return null;
  return (
    <div className={cn("tw:flex tw:flex-wrap tw:items-center tw:gap-1.5", className)}>
      {shown.map((action, index) =>
        action.type === "node" ? (
          <span key={index}>{action.content}</span>
        ) : (
          <Button key={index} variant="tertiary" size="xs" {...action.buttonProps} onClick={() => action.onClick(row)}>
            {action.content}
          </Button>
        ),
      )}
    </div>
  );
}
