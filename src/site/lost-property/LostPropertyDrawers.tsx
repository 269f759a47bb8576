/*
 * Shows one found item or one lost report in a drawer, with its facts, its people and the steps
 * its status allows. The record comes from the caller, and its `status` decides which buttons
 * appear. Steps that close a record open a dialog first, while reopening starts at once. Those
 * writes go through `useLostPropertyActions`; editing, photos and leaving the drawer are handed
 * back to the caller through callbacks.
 */
import { useState } from "react";
import { Link } from "react-router";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { PhoneLink } from "@/kit/phone/PhoneLink";
import { mailTo } from "@/kit/values/email-address";
import { toSafeAddress } from "@/kit/values/web-address";
import { RecordPeople } from "@/workspace/RecordPeople";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useLostPropertyLabels } from "./useLostPropertyLabels";
import { DisposeFoundDialog, ReturnFoundDialog } from "./found-dialogs";
import { ItemPhotoPicker } from "./ItemPhotoPicker";
import { FOUND_LOOKS, useLostPropertyActions, type FoundItem, type LostReport } from "./lost-property";

/**
 * Renders nothing without an `incidentId`, so both drawers can put it among their facts without
 * checking first. The link leads to the incidents section of the current event, with the id as a
 * parameter.
 */
function IncidentFact({ incidentId }: { incidentId: string | null }) {
  const { t } = useLostPropertyLabels();
  const { eventId } = useWorkspace();
  return (
    incidentId && (
      <DefinitionItem label={t("incidentLink.fact")}>
        <Link to={sectionAddress(eventId, "incidents", { incident: incidentId })}>
          {t("incidentLink.factValue", { id: incidentId })}
        </Link>
      </DefinitionItem>
    )
  );
}

/**
 * The caller keeps the record, the photo upload and the edit form. The drawer itself remembers
 * only which dialog is open.
 */
interface FoundItemDrawerProps {
  item: FoundItem;
  /**
   * When false, the buttons for editing, photos and status are gone, while the facts and
   * `RecordPeople` are still shown.
   */
  mayEdit: boolean;
  /**
   * Comes from the caller because the upload happens behind `onPhoto`; here it only marks the
   * picker as busy.
   */
  isSendingPhoto: boolean;
  onPhoto: (file: File) => void;
  onEdit: () => void;
  onClose: () => void;
}

/**
 * A held item offers return and disposal in the footer, any other status offers reopening beside
 * the badge, so the two sets never appear together. The claimant's facts need the status
 * `returned` and the disposal facts `disposed`; details left on the record from another status are
 * therefore not shown. Empty texts are turned into undefined before they reach a `DefinitionItem`.
 * In the line on who recorded the closing, an empty date is dropped along with its separator.
 */
export function FoundItemDrawer({ item, mayEdit, isSendingPhoto, onPhoto, onEdit, onClose }: FoundItemDrawerProps) {
  const { t, dateTimeLabel, categoryLabel } = useLostPropertyLabels();
  const { eventId } = useWorkspace();
  // The dialogs pass their input to `returnFound` and `dispose` together with the item.
  // `reopenFound` takes no input, so its button starts it directly and shows its pending state.
  const { returnFound, dispose, reopenFound } = useLostPropertyActions(eventId);
  // One value for both dialogs, so they cannot be open together. Undefined means neither, and
  // closing either one sets it back.
  const [step, setStep] = useState<"return" | "dispose">();
  const { reference, status } = item;
  // What comes back here decides two things: whether there is an image at all, and whether the
  // picker offers a first photo or another one. The raw `photoUrl` is not used for either, so the
  // two agree.
  const photo = toSafeAddress(item.photoUrl);
  // Whatever is not `held` counts as closed in this drawer, whether it was returned or disposed
  // of, and can be reopened by those who may edit.
  const isHeld = status === "held";
  return (
    <Drawer
      open
      isBodyTabStop
      title={`${reference} · ${item.description}`}
      panelClassName="tw:w-[520px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        mayEdit &&
        isHeld && (
          <>
            <Button variant="tertiary" onClick={() => setStep("dispose")}>
              {t("lostProperty.dispose.confirm")}
            </Button>
            <Button onClick={() => setStep("return")}>{t("lostProperty.return.confirm")}</Button>
          </>
        )
      }
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <StatusBadge status={status} texts="eventKit:lostProperty.foundStatus" exceptions={FOUND_LOOKS} />
        {mayEdit && (
          <>
            <Button size="sm" variant="tertiary" onClick={onEdit}>
              {t("common:edit")}
            </Button>
            {!isHeld && (
              <Button
                size="sm"
                variant="tertiary"
                data-confirms
                isLoading={reopenFound.isPending}
                onClick={() => reopenFound.start(item)}
              >
                {t("lostProperty.keepAgain")}
              </Button>
            )}
          </>
        )}
      </div>
      {photo && (
        <img
          src={photo}
          alt={t("lostProperty.photoAlt", { reference })}
          className="tw:max-h-72 tw:w-full tw:rounded-card tw:bg-sunken tw:object-contain"
        />
      )}
      {mayEdit && <ItemPhotoPicker hasPhoto={!!photo} busy={isSendingPhoto} onPick={onPhoto} />}
      <DefinitionList>
        <DefinitionItem label={t("lostProperty.category")}>
          {item.category ? categoryLabel(item.category) : undefined}
        </DefinitionItem>
        <DefinitionItem label={t("lostProperty.where")}>{item.foundWhere || undefined}</DefinitionItem>
        <DefinitionItem label={t("lostProperty.foundAt")}>{dateTimeLabel(item.foundAt) || undefined}</DefinitionItem>
        <DefinitionItem label={t("lostProperty.keptAt")}>{item.keptAt || undefined}</DefinitionItem>
        <IncidentFact incidentId={item.incidentId} />
        {status === "returned" && (
          <>
            <DefinitionItem label={t("lostProperty.return.who")}>{item.claimantName ?? undefined}</DefinitionItem>
            <DefinitionItem label={t("lostProperty.return.idCheck")}>{item.idCheckNote ?? undefined}</DefinitionItem>
            <DefinitionItem label={t("lostProperty.return.contact")}>
              {item.claimantContact ?? undefined}
            </DefinitionItem>
          </>
        )}
        {status === "disposed" && (
          <>
            <DefinitionItem label={t("lostProperty.dispose.method")}>{item.disposalMethod ?? undefined}</DefinitionItem>
            <DefinitionItem label={t("lostProperty.dispose.note")}>{item.disposalNote ?? undefined}</DefinitionItem>
          </>
        )}
        {item.closedByName && (
          <DefinitionItem label={t("lostProperty.recordedBy")}>
            {[item.closedByName, dateTimeLabel(item.closedAt)].filter(Boolean).join(" · ")}
          </DefinitionItem>
        )}
      </DefinitionList>
      <RecordPeople kind="found_item" id={item.id} label={reference} version={item.version} />
      {step === "return" && (
        <ReturnFoundDialog
          item={item}
          onReturn={(input) => returnFound({ item, input })}
          onClose={() => setStep(undefined)}
        />
      )}
      {step === "dispose" && (
        <DisposeFoundDialog
          items={[item]}
          onDispose={(input) => dispose({ item, input })}
          onClose={() => setStep(undefined)}
        />
      )}
    </Drawer>
  );
}

interface LostReportDrawerProps {
  report: LostReport;
  /** What was handed in and belongs to the report. */
  found?: FoundItem;
  /**
   * Guards the whole footer: when false, the report can be neither closed, reopened nor edited
   * from here.
   */
  mayEdit: boolean;
  /**
   * Gets the same `found` that was passed in. Without one there is no button, so this is not
   * called.
   */
  onOpenFound: (item: FoundItem) => void;
  onEdit: () => void;
  onClose: () => void;
}

/**
 * The footer depends on the status: `open` leads to the reason dialog, and anything else gets a
 * button that reopens at once. Editing stays possible in either case. `closeReason` is shown
 * whenever the report has one, without regard to the status. An email address becomes a mail link
 * and a phone number a `PhoneLink`, each only if it is there.
 */
export function LostReportDrawer({ report, found, mayEdit, onOpenFound, onEdit, onClose }: LostReportDrawerProps) {
  const { t, dateTimeLabel, categoryLabel } = useLostPropertyLabels();
  // `closeLost` is called from the dialog with the reason, which is marked as not required, so a
  // report can be closed without one. `reopenLost` needs only the report.
  const { closeLost, reopenLost } = useLostPropertyActions(useWorkspace().eventId);
  // Says only whether the reason dialog is open. Whether the report is closed is read from its
  // `status`, so cancelling the dialog leaves the report as it was.
  const [isClosing, setClosing] = useState(false);
  const { reference, status, contactEmail } = report;
  return (
    <Drawer
      open
      isBodyTabStop
      title={`${reference} · ${report.description}`}
      panelClassName="tw:w-[520px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        mayEdit && (
          <>
            {status === "open" ? (
              <Button variant="tertiary" onClick={() => setClosing(true)}>
                {t("lostProperty.close.confirm")}
              </Button>
            ) : (
              <Button
                variant="tertiary"
                data-confirms
                isLoading={reopenLost.isPending}
                onClick={() => reopenLost.start(report)}
              >
                {t("lostProperty.reopen")}
              </Button>
            )}
            <Button variant="tertiary" onClick={onEdit}>
              {t("common:edit")}
            </Button>
          </>
        )
      }
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <StatusBadge status={status} texts="eventKit:lostProperty.lostStatus" />
        {report.source === "public" && <Badge variant="tertiary" text={t("lostProperty.fromPublicPage")} />}
      </div>
      <DefinitionList>
        <DefinitionItem label={t("lostProperty.category")}>
          {report.category ? categoryLabel(report.category) : undefined}
        </DefinitionItem>
        <DefinitionItem label={t("lostProperty.where")}>{report.lostWhere || undefined}</DefinitionItem>
        <DefinitionItem label={t("lostProperty.when")}>{report.lostWhen || undefined}</DefinitionItem>
        <DefinitionItem label={t("lostProperty.reportedAt")}>
          {dateTimeLabel(report.createdAt) || undefined}
        </DefinitionItem>
        <DefinitionItem label={t("lostProperty.form.contactName")}>{report.contactName || undefined}</DefinitionItem>
        <DefinitionItem label={t("lostProperty.form.contactEmail")}>
          {contactEmail ? <a href={mailTo(contactEmail)}>{contactEmail}</a> : undefined}
        </DefinitionItem>
        <DefinitionItem label={t("lostProperty.form.contactPhone")}>
          {report.contactPhone ? <PhoneLink phone={report.contactPhone} /> : undefined}
        </DefinitionItem>
        <IncidentFact incidentId={report.incidentId} />
        {report.closeReason && (
          <DefinitionItem label={t("lostProperty.close.reason")}>{report.closeReason}</DefinitionItem>
        )}
      </DefinitionList>
      {found && (
        <Button variant="tertiary" fitContent onClick={() => onOpenFound(found)}>
          {t("matches.handedIn", { reference: found.reference })}
        </Button>
      )}
      <RecordPeople kind="lost_report" id={report.id} label={reference} version={report.version} />
      {isClosing && (
        <ReasonDialog
          title={t("lostProperty.close.title")}
          label={t("lostProperty.close.reason")}
          required={false}
          confirmLabel={t("lostProperty.close.confirm")}
          onConfirm={(reason) => closeLost({ report, reason })}
          onClose={() => setClosing(false)}
        />
      )}
    </Drawer>
  );
}
