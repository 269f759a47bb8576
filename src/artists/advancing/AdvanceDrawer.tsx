/*
 * Shows one advance in a drawer, with a tab for each part and a footer of actions on the whole.
 * The drawer loads the record and hands it to both the tabs and the footer, which are otherwise
 * separate and share the chosen tab through the address. Signing off closes the advance for
 * editing: the panels then get canEdit as false, while the footer keeps the viewer's own right so
 * that it can offer to reopen. The footer also opens the printed day sheet, built from a reduced
 * copy of the same record.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { SecondaryActions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { PrintDialog } from "@/kit/print/PrintDialog";
import { LoadState } from "@/kit/status/LoadState";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { advanceWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { RecordPeople } from "@/workspace/RecordPeople";
import { advanceQuery, type Advance } from "../advancing";
import { HubLink } from "../HubLink";
import { buildPerformerSheet, PerformerSheetPage } from "./performer-sheet";
import { useAdvancePlanLabels } from "../useAdvancePlanLabels";
import { useAdvancingLabels } from "../useAdvancingLabels";
import { AdvanceHistory } from "./AdvanceHistory";
import { AdvanceSheet } from "./AdvanceSheet";
import { AllowancesPanel } from "./AllowancesPanel";
import { ContactsPanel } from "./ContactsPanel";
import { RequestDialog } from "./RequestDialog";
import { SectionPlanDialog } from "./SectionPlanDialog";
import { TravelPartyPanel } from "./TravelPartyPanel";
import { useAdvanceActions } from "./useAdvanceActions";

const { anchors } = advanceWalkthrough;

/**
 * Has to list the same values as PARTS: the labels are keyed by this type, the tabs are made from
 * that list.
 */
type Part = "sheet" | "party" | "allowances" | "contacts" | "history";
/**
 * Kept outside the components, so the tabs and the footer pass the same list to useAddressTab. The
 * const assertion keeps the values as literals and not plain strings.
 */
const PARTS = (["sheet", "party", "allowances", "contacts", "history"] as const).map((value) => ({ value }));

interface AdvanceDrawerProps {
  eventId: string;
  eventName: string;
  advanceId: string;
  /**
   * The viewer's right alone, whatever the status. AdvancePanelProps has the narrower one under
   * the same name.
   */
  canEdit: boolean;
  onClose: () => void;
}

/**
 * What every panel is given. The advance is already loaded here, so a panel needn't handle its
 * absence.
 */
export interface AdvancePanelProps {
  eventId: string;
  advance: Advance;
  /** False once it is signed off, too. */
  canEdit: boolean;
}

/** All that is agreed with one act's team. */
export function AdvanceDrawer({ eventId, eventName, advanceId, canEdit, onClose }: AdvanceDrawerProps) {
  const { t } = useAdvancingLabels();
  const advance = useQuery(advanceQuery(eventId, advanceId));
  // Both are undefined until the record is there, and the title then falls back to the general
  // one. It does so for a loaded advance without a booking too, as there is no hub to link to.
  const { performerName: performer, talentBookingId: bookingId } = advance.data ?? {};
  return (
    <Drawer
      open
      title={bookingId ? <HubLink hub={{ kind: "performer", id: bookingId }}>{performer}</HubLink> : t("sheet.title")}
      ariaLabel={performer && t("sheet.ariaLabel", { performer })}
      panelClassName="tw:w-[760px]"
      className="tw:bg-canvas"
      onClose={onClose}
      footer={advance.data && <AdvanceFooter {...{ eventId, eventName, canEdit }} advance={advance.data} />}
    >
      <LoadState of={advance} failedTitle={t("sheet.loadFailed")}>
        {(data) => <AdvanceParts eventId={eventId} advance={data} canEdit={canEdit && data.status !== "signed_off"} />}
      </LoadState>
    </Drawer>
  );
}

/**
 * Only the chosen part is mounted, so whatever a panel keeps in its own state is lost on a change
 * of tab.
 */
export function AdvanceParts(props: AdvancePanelProps) {
  const { t } = useAdvancingLabels();
  const { t: plan } = useAdvancePlanLabels();
  // Typed as a full record, so that a new part without a label fails the type check.
  const labels: Record<Part, string> = {
    sheet: t("sheet.title"),
    party: plan("party.title"),
    allowances: plan("allowances.title"),
    contacts: t("contacts.title"),
    history: t("history.title"),
  };
  // The cast lets anchors be looked up by any part; one without an anchor gets undefined as its
  // walkthroughId.
  const tabs = PARTS.map(({ value }) => ({
    value,
    label: labels[value],
    walkthroughId: (anchors as Partial<Record<Part, string>>)[value],
  }));
  const { id, performerName, version } = props.advance;
  // The name "part" has to match the one in AdvanceFooter, or its button could no longer switch
  // the tab.
  const [part, setPart] = useAddressTab(PARTS, undefined, "part");
  // Enabled on the sheet only, so choosing another tab turns it off.
  useWalkthrough(advanceWalkthrough, { enabled: part === "sheet" });
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <TabsGroup variant="sections" aria-label={t("sheet.title")} tabs={tabs} selectedValue={part} onChange={setPart} />
      {part === "sheet" && <AdvanceSheet {...props} />}
      {part === "party" && <TravelPartyPanel {...props} />}
      {part === "allowances" && <AllowancesPanel {...props} />}
      {part === "contacts" && <ContactsPanel {...props} />}
      {part === "history" && <AdvanceHistory {...props} />}
      <RecordPeople kind="advance" id={id} label={performerName} version={version} hasOwnHistory />
    </div>
  );
}

type FooterProps = Pick<AdvanceDrawerProps, "eventId" | "eventName" | "canEdit"> & { advance: Advance };

/**
 * Has to be given canEdit without the status worked in. With the panels' narrower value, a
 * signed-off advance would lose its button to reopen.
 */
export function AdvanceFooter({ eventId, eventName, canEdit, advance }: FooterProps) {
  const { t } = useAdvancingLabels();
  const { signOff, reopen, askOrin } = useAdvanceActions(eventId, advance);
  // One value for all three dialogs, so no two of them can be open together.
  const [dialog, setDialog] = useState<"request" | "plan" | "print">();
  // Only the setter is needed: asking for a request with no collaborators yet leads to the
  // contacts tab and not to an empty dialog.
  const [, setPart] = useAddressTab<Part>(PARTS, undefined, "part");
  const close = () => setDialog(undefined);
  // Splits the footer in two: an open advance can be signed off or requested, a signed-off one
  // only reopened. Printing is offered in both cases, also to somebody who can't edit.
  const isOpen = canEdit && advance.status !== "signed_off";
  // Moves the emphasis between two buttons: signing off is the primary one when ready, requesting
  // until then. Both can be pressed either way.
  const isReady = advance.status === "ready_for_signoff";
  return (
    <>
      <SecondaryActions
        size="sm"
        actions={[
          { label: t("actions.printDaySheet"), startIcon: "printer", onClick: () => setDialog("print") },
          isOpen && { label: t("actions.sectionsForAct"), startIcon: "edit", onClick: () => setDialog("plan") },
          isOpen && {
            label: t("actions.askOrin"),
            startIcon: "sparkle",
            isLoading: askOrin.isPending,
            // Wrapped in a function so that the click event isn't passed to start as its input.
            onClick: () => askOrin.start(),
          },
        ]}
      />
      <span className="tw:grow" />
      {isOpen && (
        <>
          <Button size="sm" variant={isReady ? "primary" : "tertiary"} data-confirms onClick={() => signOff.start()}>
            {t("actions.signOff")}
          </Button>
          <Button
            size="sm"
            variant={isReady ? "tertiary" : "primary"}
            onClick={() => (advance.collaborators.length ? setDialog("request") : setPart("contacts"))}
          >
            {t("actions.requestFromContact")}
          </Button>
        </>
      )}
      {canEdit && !isOpen && (
        <Button size="sm" variant="tertiary" data-confirms onClick={() => reopen.start()}>
          {t("actions.reopen")}
        </Button>
      )}
      {signOff.dialog}
      {reopen.dialog}
      {dialog === "request" && <RequestDialog {...{ eventId, eventName, advance }} onClose={close} />}
      {dialog === "plan" && <SectionPlanDialog {...{ eventId, advance }} onClose={close} />}
      {dialog === "print" && <DaySheetDialog advance={advance} onClose={close} />}
    </>
  );
}

/**
 * Prints from a copy of the advance without skipped sections and without payment, so the fee and
 * its like don't end up on the paper. The record itself isn't changed.
 */
function DaySheetDialog({ advance, onClose }: { advance: Advance; onClose: () => void }) {
  const { t, sectionLabel, fieldLabel, formatDate, roleLabel } = useAdvancingLabels();
  const { participantKind, performerName: performer } = advance;
  const title = t("daySheet.title", { performer });
  const sheet = buildPerformerSheet(
    // It hangs on the dressing room's door.
    {
      ...advance,
      sections: advance.sections.filter(({ skipped, sectionKey }) => !skipped && sectionKey !== "payment"),
    },
    {
      // The title is worked out once above, and serves the dialog as well as the page.
      title: () => title,
      subtitle: formatDate(advance.performanceAt, true),
      // Passes the label along for sections of the team's own, and the kind of participant because
      // a speaker's sections have other words, such as "AV and slides" for technical.
      section: (sectionKey, label) => sectionLabel({ sectionKey, label }, participantKind),
      field: (sectionKey, fieldKey) => fieldLabel(sectionKey, fieldKey, participantKind),
      contact: roleLabel,
      contactsHeading: t("contacts.title"),
    },
  );
  return <PrintDialog title={title} page={<PerformerSheetPage sheet={sheet} />} onClose={onClose} />;
}
