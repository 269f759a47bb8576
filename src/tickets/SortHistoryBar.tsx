import { Redo2, Undo2 } from "lucide-react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { useSavingMark } from "@/kit/form/edited-fields";
import { Icon } from "@/kit/icons/Icon";

interface SortHistory {
  /** The orders that there have been, of one list or of several, and the one that is shown. The first is the saved one. */
  history: { snapshots: readonly unknown[]; position: number };
  isChanged: boolean;
  isSaving: boolean;
  goTo: (position: number) => void;
  save: () => unknown;
}

/** Save, Undo and Redo for a list's order; it keeps to the window's lower edge while the list scrolls. */
export function SortHistoryBar({ ordering }: { ordering: SortHistory }) {
  const { t } = useTranslation("events");
  const { history, isChanged, isSaving, goTo, save } = ordering;
  const { position, snapshots } = history;
  useSavingMark(isSaving);
  if (snapshots.length < 2) return null;

  return (
    <div
      data-save-bar
      className="tw:sticky tw:bottom-0 tw:z-(--z-sticky) tw:flex tw:items-center tw:gap-3 tw:rounded-b-card tw:border-t tw:border-accent-line tw:bg-accent-soft tw:px-4 tw:py-2.5 tw:md:px-5"
    >
      {isChanged && (
        <>
          <Button
            data-confirms
            size="sm"
            isLoading={isSaving}
            startIcon={<Icon name="save" size={14} />}
            onClick={save}
          >
            {t("common:save")}
          </Button>
          <span className="tw:text-sm tw:text-ink-soft tw:max-sm:hidden">{t("eventTickets.orderNotSaved")}</span>
        </>
      )}
      <div className="tw:ml-auto tw:flex">
        <Button
          variant="tertiary"
          size="sm"
          disabled={isSaving || !isChanged}
          startIcon={<Undo2 aria-hidden size={14} />}
          className="tw:rounded-r-none"
          onClick={() => goTo(position - 1)}
        >
          {t("eventTickets.undo")}
        </Button>
        <Button
          variant="tertiary"
          size="sm"
          disabled={isSaving || position === snapshots.length - 1}
          startIcon={<Redo2 aria-hidden size={14} />}
          className="tw:-ml-px tw:rounded-l-none"
          onClick={() => goTo(position + 1)}
        >
          {t("eventTickets.redo")}
        </Button>
      </div>
    </div>
  );
}
