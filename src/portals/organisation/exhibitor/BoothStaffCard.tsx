/*
 * Lists the staff who scan at an exhibitor's stand and lets people be added, removed, or given and
 * denied a scanner link. Adding somebody and renewing a link both end in the same state, the link
 * just made, which opens the modal with its address. Once the page is closed the list stays to be
 * read, but the row menus and the add button go.
 */
import { useState } from "react";
import type { DeskLinkMade } from "@/desks/desk-links";
import { DeskLinkAddressModal } from "@/desks/DeskLinkAddressModal";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { useLeadLabels } from "@/site/useLeadLabels";
import { laterDialog } from "../../later-dialog";
import type { LeadsPartProps } from "./LeadsSection";
import type { BoothStaff } from "./leads";

/**
 * The import runs when laterDialog calls this function, not when the card's own module loads.
 */
const AddDialog = laterDialog(async () => (await import("@/site/BoothStaffDialog")).BoothStaffDialog);

/** Who scans visitors' badges at the stand, each with a scanner of their own. */
export function BoothStaffCard({ data: { staff }, closed, actions }: LeadsPartProps) {
  const { t } = useLeadLabels();
  // The last three of these bring a dialog of their own, which has to be drawn at the card's end
  // for their questions to appear.
  const { addStaff, removeStaff, makeLink, stopLink } = actions;
  const [isAdding, setAdding] = useState(false);
  // The link whose address is on show; closing the modal sets it back to undefined.
  const [scanner, setScanner] = useState<DeskLinkMade>();
  // A failed or abandoned try changes nothing here: the empty handler leaves the shown link as it
  // was and keeps the rejection from going unhandled.
  const renew = (person: BoothStaff) => void makeLink(person).then(setScanner, () => {});
  return (
    <Card title={t("drawer.staff")} subtitle={t("page.staffIntro")} contentClassName="tw:flex tw:flex-col tw:gap-4">
      {staff.length > 0 ? (
        <RecordList>
          {staff.map((person) => (
            <RecordRow
              key={person.id}
              title={person.name}
              notes={person.email}
              rowMenu={
                !closed && [
                  { label: t("staff.newLink"), onClick: () => renew(person) },
                  person.linkState === "active" && { label: t("staff.stop"), onClick: () => stopLink.start(person) },
                  { label: t("staff.remove"), variant: "danger", onClick: () => removeStaff.start(person) },
                ]
              }
            >
              {person.linkState !== "active" && <Badge size="small" variant="silver" text={t("staff.noLink")} />}
            </RecordRow>
          ))}
        </RecordList>
      ) : (
        <p className="tw:text-ink-soft">{t("staff.empty")}</p>
      )}
      {!closed && (
        <Button
          variant="tertiary"
          fitContent
          startIcon={<Icon name="plus" size={14} />}
          onClick={() => setAdding(true)}
        >
          {t("staff.addTitle")}
        </Button>
      )}
      <AddDialog
        isOpen={isAdding}
        onAdd={async (person) => setScanner(await addStaff(person))}
        onClose={() => setAdding(false)}
      />
      <DeskLinkAddressModal made={scanner} onClose={() => setScanner(undefined)} />
      {removeStaff.dialog}
      {stopLink.dialog}
      {makeLink.dialog}
    </Card>
  );
}
