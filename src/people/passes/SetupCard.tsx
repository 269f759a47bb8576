/*
 * Frames a short list as a card with an add button, a table and a menu on each row. It holds no
 * state: clicks go to the caller, which decides what to open and passes its dialogs as children.
 * These stand outside LoadState, so they are rendered whether the list is loading, empty or
 * filled.
 */
import type { ReactNode } from "react";
import type { Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState, type Loadable } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";

/**
 * `Row` ties the list, columns and callbacks to one type. SetupCard asks that it has a text `id`,
 * which identifies the table's rows.
 */
interface SetupCardProps<Row> {
  title: string;
  subtitle: string;
  list: Loadable<Row[]>;
  columns: DataTableColumn<Row>[];
  none: string;
  add: string;
  onAdd: () => void;
  /**
   * Called by a click on the row itself, with the whole row.
   */
  onEdit: (row: Row) => void;
  menuOf: (row: Row) => Actions;
  /** The card's dialogs. */
  children: ReactNode;
}

/** One of the short lists of which passes are made. */
export function SetupCard<Row extends { id: string }>(props: SetupCardProps<Row>) {
  const { title, subtitle, list, columns, none, add, onAdd, onEdit, menuOf, children } = props;
  return (
    <Card
      title={title}
      subtitle={subtitle}
      rightAction={
        <Button size="sm" variant="tertiary" startIcon={<Icon name="plus" />} onClick={onAdd}>
          {add}
        </Button>
      }
    >
      <LoadState of={list} empty={<EmptyState title={none} />}>
        {(rows) => (
          <DataTable
            aria-label={title}
            data={rows}
            getRowId={({ id }) => id}
            columns={columns}
            onRowClick={onEdit}
            rowMenu={menuOf}
          />
        )}
      </LoadState>
      {children}
    </Card>
  );
}
