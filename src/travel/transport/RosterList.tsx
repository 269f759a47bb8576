/*
 * Lays out a titled list of records of one type, with edit and remove buttons on each row and the
 * means to add another below. It keeps no state: a press hands the row to the parent, and the
 * parent says through edited which row gives way to its form.
 */
import { useTranslation } from "react-i18next";
import type { ReactNode } from "react";
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Part } from "@/kit/layout/Part";
import { labelled } from "@/kit/values/labelled";

interface RosterListProps<Row> {
  title: string;
  rows: Row[];
  /**
   * Shown only while there are no rows; false leaves that space blank.
   */
  empty: [title: string, body: string] | false;
  nameOf: (row: Row) => string;
  /**
   * Null and false may stand among the notes, so callers can write conditions in place; they are
   * passed on unfiltered.
   */
  notesOf: (row: Row) => (string | null | false)[];
  /** The one that is being changed, in place of its row. */
  edited?: string;
  form: (row: Row) => ReactNode;
  onEdit: (row: Row) => void;
  onRemove: (row: Row) => void;
  /** Adds another one. */
  children: ReactNode;
}

/** Drivers or vehicles, each with its buttons. */
export function RosterList<Row extends { id: string }>(props: RosterListProps<Row>) {
  const { title, rows, empty, nameOf, notesOf, edited, form, onEdit, onRemove, children } = props;
  const { t } = useTranslation("eventManagement", { keyPrefix: "logistics" });
  return (
    <Part title={title}>
      {!rows.length && empty && (
        <div className="tw:text-ink-soft">
          <div className="tw:font-medium tw:text-ink">{empty[0]}</div>
          {empty[1]}
        </div>
      )}
      {rows.length > 0 && (
        <RecordList>
          {rows.map((row) => {
            // Also goes into the buttons' labels, since "edit" alone would sound the same on each
            // row to a screen reader.
            const name = nameOf(row);
            // With rows a, b and c and edited set to b, the form stands between a and c, which
            // keep their buttons. The ids have to be unique, as they are the keys too.
            if (row.id === edited)
              return (
                <li key={row.id} className="tw:py-3">
                  {form(row)}
                </li>
              );
            return (
              <RecordRow key={row.id} title={name} notes={notesOf(row)}>
                <Button size="sm" variant="tertiary" aria-label={labelled(t("edit"), name)} onClick={() => onEdit(row)}>
                  {t("edit")}
                </Button>
                <Button
                  size="sm"
                  variant="tertiary"
                  aria-label={labelled(t("remove"), name)}
                  onClick={() => onRemove(row)}
                >
                  {t("remove")}
                </Button>
              </RecordRow>
            );
          })}
        </RecordList>
      )}
      {children}
    </Part>
  );
}
