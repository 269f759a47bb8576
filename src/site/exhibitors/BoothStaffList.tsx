/*
 * Lists the staff of one stand and lets the user add people, remove them or give them a new
 * scanner link. Adding a person and renewing a link both end in the same `scanner` state, which
 * feeds the modal for the link just made; closing the modal clears it. Removing and renewing bring
 * dialogs of their own, which have to be rendered here to be seen.
 */
import { useState } from "react";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { SectionTitle } from "@/kit/layout/SectionTitle";
import { NotedCell } from "@/kit/table/NotedCell";
import { leadsWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useDeskLinkActions, type DeskLinkMade } from "@/desks/desk-links";
import { DeskLinkAddressModal } from "@/desks/DeskLinkAddressModal";
import { BoothStaffDialog } from "../BoothStaffDialog";
import { useLeadLabels } from "../useLeadLabels";
import type { BoothStaff, useLeadActions } from "./exhibitor-leads";

interface BoothStaffListProps {
  eventId: string;
  staff: readonly BoothStaff[];
  actions: Pick<ReturnType<typeof useLeadActions>, "addStaff" | "removeStaff">;
}

/** Who scans visitors' badges at a stand, each with a scanner of their own. */
export function BoothStaffList({ eventId, staff, actions: { addStaff, removeStaff } }: BoothStaffListProps) {
  const { t } = useLeadLabels();
  const [isAdding, setAdding] = useState(false);
  // Set only once `addStaff` or `renew` has resolved. When `addStaff` rejects, the failure goes
  // back to the dialog through `onAdd`, and no link is shown.
  const [scanner, setScanner] = useState<DeskLinkMade>();
  const { renew } = useDeskLinkActions(eventId);
  // A renewal that rejects leaves `scanner` as it was. The empty handler keeps the rejection from
  // going unhandled.
  const renewFor = (id: string, name: string) => void renew({ id, name }).then(setScanner, () => {});
  return (
    <section data-walkthrough={leadsWalkthrough.anchors.staff} className="tw:flex tw:flex-col tw:gap-3">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
        <SectionTitle level={3} title={t("drawer.staff")} />
        <Button size="sm" variant="tertiary" startIcon={<Icon name="plus" size={14} />} onClick={() => setAdding(true)}>
          {t("staff.addTitle")}
        </Button>
      </div>
      {!staff.length && <p className="tw:text-ink-soft">{t("staff.empty")}</p>}
      <ul className="tw:flex tw:flex-col tw:gap-2 tw:empty:hidden">
        {staff.map((person) => (
          <li key={person.id} className="tw:flex tw:items-center tw:justify-between tw:gap-2">
            <NotedCell notes={person.email}>{person.name}</NotedCell>
            <RowMenu
              name={person.name}
              actions={[
                person.deskLinkId && {
                  label: t("staff.newLink"),
                  // The assertion holds because the entry exists only when `deskLinkId` is set:
                  // otherwise the `&&` leaves a falsy value in the list in place of an action.
                  onClick: () => renewFor(person.deskLinkId!, person.name),
                },
                { label: t("staff.remove"), variant: "danger", onClick: () => removeStaff.start(person) },
              ]}
            />
          </li>
        ))}
      </ul>
      {isAdding && (
        <BoothStaffDialog
          onAdd={async (person) => setScanner(await addStaff(person))}
          onClose={() => setAdding(false)}
        />
      )}
      <DeskLinkAddressModal
        made={scanner}
        onClose={() => setScanner(undefined)}
        onRenew={({ link }) => link.id && renewFor(link.id, link.name)}
      />
      {removeStaff.dialog}
      {renew.dialog}
    </section>
  );
}
