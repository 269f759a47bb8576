/*
 * Lists the needs of one item and lets those who may edit change, move, remove or add them. One
 * row at a time can turn into a `HireNeedEditor`, and a new need opens the same editor below the
 * list. Where the rider behind a need has changed, the row also asks whether to keep the need or
 * update it. The local state only says what is open; the needs themselves come from `line`, and
 * changes go out through `mutations`.
 */
import { useState } from "react";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { comma } from "@/kit/values/sentences";
import { useHireListsFormat } from "../useHireListsFormat";
import { ChooseLineDialog } from "./ChooseLineDialog";
import type { HireLine, HireNeed } from "./hire";
import { HireNeedEditor } from "./HireNeedEditor";
import { RiderFieldModal } from "./RiderFieldModal";
import type { useHireActs } from "./useHireActs";
import type { HireListsActions } from "./useHireListsActions";

interface HireNeedsProps {
  eventId: string;
  line: HireLine;
  /** The other items of the list. */
  others: readonly HireLine[];
  /**
   * Spread into the editor as its acts, stages and days; the stages also give the rows their stage
   * names.
   */
  choices: ReturnType<typeof useHireActs>;
  /**
   * Hides the menus, the add button and the answers to a rider change. The notice of the change
   * itself is shown regardless.
   */
  mayEdit: boolean;
  mutations: HireListsActions;
  onUnsaved: (isUnsaved: boolean) => void;
}

/** Who needs an item, with the riders that have changed since. */
export function HireNeeds({ eventId, line, others, choices, mayEdit, mutations, onUnsaved }: HireNeedsProps) {
  const { t, day } = useHireListsFormat();
  // The id of the need being edited, "new" for one being added, or undefined. A single value means
  // that opening one editor closes the other.
  const [editing, setEditing] = useState<string>();
  // Holds the need to move until another line is chosen for it in the dialog.
  const [moving, setMoving] = useState<HireNeed>();
  // Holds the need whose rider field is shown; the modal also requires that it has a `source`.
  const [rider, setRider] = useState<HireNeed>();
  // Called as a plain function rather than used as a component. A component defined in here would
  // be a new type on each render, and React would remount the form and lose its state.
  const editor = (need: HireNeed | null) => (
    <HireNeedEditor
      {...{ need, onUnsaved }}
      {...choices}
      lineId={line.id}
      list={line.list}
      onCancel={() => setEditing(undefined)}
      onSave={async (input, version) => {
        // Puts the version from the form over that of `need`, which may have been reloaded
        // meanwhile. If the form still holds version 3 while `need` is at 4, the update goes out
        // with 3, the version the input is based on.
        if (need) await mutations.updateNeed({ need: { ...need, version }, input });
        else await mutations.addNeed({ lineId: line.id, input });
        // Reached only once the save has gone through. A rejected save leaves the function at the
        // `await`, so the editor stays open with its input.
        setEditing(undefined);
      }}
    />
  );
  // A need without an act belongs to the team and is named that way in the row, the menu and the
  // dialogs.
  const nameOf = (need: HireNeed) => need.act?.name ?? t("need.team");
  // Parts may be empty or `false`, so callers have to filter before joining. A need with neither a
  // stage nor a dressing room reads as site-wide; with just a dressing room, the room and the days
  // are shown.
  const whereOf = ({ stageId, days, dressingRoom }: HireNeed) => [
    dressingRoom,
    choices.stages.find(({ id }) => id === stageId)?.name ?? (!dressingRoom && t("fields.siteWide")),
    days.map(day).join(comma()),
  ];
  // The entry for the rider needs a source of kind "advance" with an id, and moving needs at least
  // one other line. In the notice, a new quantity of 4 reads as changed to 4, while no quantity or
  // zero reads as dropped. Both answers are disabled while any answer is pending, since all rows
  // share one mutation.
  return (
    <Part title={t("drawer.needs")}>
      {!line.needs.length && <p className="tw:text-ink-soft">{t("need.none")}</p>}
      <ul className="tw:flex tw:flex-col tw:gap-3">
        {line.needs.map((need) =>
          editing === need.id ? (
            <li key={need.id}>{editor(need)}</li>
          ) : (
            <li key={need.id} className="tw:flex tw:flex-col tw:gap-2">
              <div className="tw:flex tw:items-start tw:gap-3">
                <span className="tw:min-w-0 tw:grow tw:wrap-anywhere">
                  {t("need.row", { quantity: need.quantity, name: nameOf(need) })}
                  <span className="tw:block tw:text-sm tw:text-ink-soft">
                    {whereOf(need).filter(Boolean).join(" · ")}
                  </span>
                </span>
                {mayEdit && (
                  <RowMenu
                    name={nameOf(need)}
                    actions={[
                      { label: t("need.edit"), onClick: () => setEditing(need.id) },
                      need.source?.kind === "advance" &&
                        !!need.source.advanceId && { label: t("need.rider"), onClick: () => setRider(need) },
                      others.length > 0 && { label: t("need.move"), onClick: () => setMoving(need) },
                      {
                        label: t("need.remove"),
                        variant: "danger",
                        onClick: () => mutations.removeNeed.start(need),
                      },
                    ]}
                  />
                )}
              </div>
              {need.riderChange && (
                <Callout iconName="warning">
                  {need.riderChange.quantity
                    ? t("need.changed", { quantity: need.riderChange.quantity })
                    : t("need.dropped")}
                  {mayEdit && (
                    <div className="tw:flex tw:flex-wrap tw:gap-2">
                      {(["keep", "update"] as const).map((decision) => (
                        <Button
                          key={decision}
                          data-confirms
                          size="sm"
                          variant="tertiary"
                          disabled={mutations.answerRiderChange.isPending}
                          onClick={() => mutations.answerRiderChange.start({ need, decision })}
                        >
                          {t(`need.${decision}`)}
                        </Button>
                      ))}
                    </div>
                  )}
                </Callout>
              )}
            </li>
          ),
        )}
      </ul>
      {editing === "new"
        ? editor(null)
        : mayEdit && (
            <Button
              size="sm"
              variant="tertiary"
              fitContent
              startIcon={<Icon name="plus" size={16} />}
              onClick={() => setEditing("new")}
            >
              {t("need.add")}
            </Button>
          )}
      {moving && (
        <ChooseLineDialog
          title={t("need.move")}
          body={t("need.moveBody", { name: nameOf(moving) })}
          lines={others}
          submitLabel={t("need.moveConfirm")}
          onChoose={(into) => mutations.moveNeed({ need: moving, lineId: into.id })}
          onClose={() => setMoving(undefined)}
        />
      )}
      {rider?.source && (
        <RiderFieldModal
          eventId={eventId}
          source={rider.source}
          actName={nameOf(rider)}
          onClose={() => setRider(undefined)}
        />
      )}
    </Part>
  );
}
