/*
 * Lets the user go through a list of proposals and save a part of it. State holds the rows that
 * were unticked, not the ticked ones, so a list that arrives later starts out fully chosen without
 * any effect to fill it. The chosen rows are derived from that on each render and feed the save
 * button's text, its disabled state and onSave.
 */
import { useState, type ReactNode } from "react";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState, type Loadable } from "@/kit/status/LoadState";
import { useShowDayLabels } from "./useShowDayLabels";

interface ProposalDialogProps<Row> {
  title: string;
  proposals: Loadable<Row[]>;
  working: string;
  intro: ReactNode;
  /** In place of the list where nothing is proposed. */
  empty: ReactNode;
  label: (row: Row) => ReactNode;
  aside: (row: Row) => ReactNode;
  /**
   * Gets the number of rows still ticked: with five proposals and two dropped it is called with 3.
   */
  saveLabel: (chosen: number) => string;
  isSaving: boolean;
  /**
   * Receives the ticked rows themselves, in the order in which they were proposed. Closing
   * afterwards is up to the caller.
   */
  onSave: (chosen: Row[]) => void;
  onClose: () => void;
}

/** What Orin proposes, all of it ticked; the user keeps what they want. */
export function ProposalDialog<Row extends object>(props: ProposalDialogProps<Row>) {
  const { title, proposals, working, intro, empty, label, aside, saveLabel, isSaving, onSave, onClose } = props;
  const { t } = useShowDayLabels();
  // By the rows themselves, so that new proposals are all ticked again.
  const [dropped, setDropped] = useState<ReadonlySet<Row>>(new Set());
  // Empty until the proposals are there, which also keeps the save button disabled during loading.
  const chosen = proposals.data?.filter((row) => !dropped.has(row)) ?? [];

  function toggle(row: Row) {
    // Copied first, because React skips the render when a state setter gets the same Set again.
    const next = new Set(dropped);
    // Set.delete returns true if the row was in it, so a dropped row is ticked again here and any
    // other row is added as dropped.
    if (!next.delete(row)) next.add(row);
    setDropped(next);
  }

  return (
    <BaseModal
      isOpen
      size="lg"
      title={title}
      shouldCloseOnOverlayClick={false}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t("actions.cancel")}
          </Button>
          <Button disabled={!chosen.length} data-confirms isLoading={isSaving} onClick={() => onSave(chosen)}>
            {saveLabel(chosen.length)}
          </Button>
        </>
      }
    >
      <LoadState of={proposals} loading={<LoadingPanel rows={4} title={working} />} empty={empty}>
        {(rows) => (
          <>
            <div className="tw:mb-2 tw:text-ink-soft">{intro}</div>
            <ul className="tw:divide-y tw:divide-line">
              {rows.map((row, place) => (
                <li key={place} className="tw:flex tw:items-center tw:gap-3 tw:py-2">
                  <TwCheckbox
                    className="tw:min-w-0 tw:grow"
                    label={label(row)}
                    checked={!dropped.has(row)}
                    onChange={() => toggle(row)}
                  />
                  <span className="tw:flex tw:shrink-0 tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
                    {aside(row)}
                  </span>
                </li>
              ))}
            </ul>
          </>
        )}
      </LoadState>
    </BaseModal>
  );
}
