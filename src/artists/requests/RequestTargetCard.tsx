/*
 * Shows where one team stands with a file request and carries out the next step with it. The card
 * derives its notes, menu and buttons from the target's status and dates. Reminders and opening a
 * file start directly, while the other four steps set a single piece of state that mounts a
 * dialog. That dialog keeps its own copy of the target and picks its form by the step.
 */
import { useState } from "react";
import { runsOutBeforeEnd } from "@/kernel/events/event-time";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { RowMenu, type Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { DateField } from "@/kit/form/fields";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { useFileRequestLabels } from "@/site/useEquipmentLabels";
import { MomentField } from "../MomentField";
import { ChosenFileField } from "../ChosenFileField";
import { closeOnConflict } from "../contracts/close-on-conflict";
import { owesFile, type RequestTarget } from "./file-requests";
import { useFileRequestMutations } from "./useFileRequestMutations";

/**
 * These names are also parts of the text keys in the dialog, so renaming a step means renaming its
 * texts as well.
 */
type Step = "accept" | "sendBack" | "moreTime" | "addFile";

/**
 * `isOpen` governs the menu and the two review buttons. Notes and files are shown either way.
 */
interface RequestTargetCardProps {
  target: RequestTarget;
  /** A closed request is only read. */
  isOpen: boolean;
}

/** One team's answer, and what can be done with it. */
export function RequestTargetCard({ target, isOpen }: RequestTargetCardProps) {
  const { t, dateTimeLabel, dateLabel } = useFileRequestLabels();
  const { remind, openFile } = useFileRequestMutations();
  // Holds one step at most, so two dialogs can't be open for the same card; undefined means none.
  const [step, setStep] = useState<Step>();
  const { id, requestId, name, status, dueAt, sentAt, remindedAt, reason, files } = target;
  const owes = owesFile(target);
  // A null `sentAt` means that the request never went out. It turns the reminder into a first
  // request and brings up the note that nothing was sent.
  const wasAsked = sentAt !== null;
  /** What the team says, until somebody has accepted the file. */
  const expiresOn = status === "received" ? files[0]?.expiresOn : status === "accepted" && target.expiresOn;
  const event = usePlannedEvent();
  // Returns the click handler and does not start anything itself. The list of targets holds just
  // this one, so the other teams of the request aren't written to.
  const write = (kind: "request" | "reminder") => () => remind.start({ requestId, targetIds: [id], kind });
  // Entries that don't apply are false. A team that owes a file can be written to and given more
  // time, and adding a file on its behalf is offered in any state. Sending back is listed here for
  // accepted files only, because a received one has its own button on the card.
  const menu: Actions = [
    owes && { label: t(wasAsked ? "target.remind" : "target.send"), onClick: write(wasAsked ? "reminder" : "request") },
    owes && { label: t("target.moreTime"), onClick: () => setStep("moreTime") },
    { label: t("target.addFile"), onClick: () => setStep("addFile") },
    status === "accepted" && { label: t("target.sendBack"), onClick: () => setStep("sendBack") },
  ];
  // Due time and last reminder matter only while a file is owed. An accepted file without an
  // expiry says so, while a received one without a date stays silent, as nobody has settled it
  // yet. A date that runs out too early gives two notes, the date itself and the warning.
  const notes = [
    owes && dueAt && t("drawer.due", { when: dateTimeLabel(dueAt) }),
    owes && remindedAt && t("drawer.reminded", { when: dateTimeLabel(remindedAt) }),
    expiresOn && t("drawer.expires", { day: dateLabel(expiresOn) }),
    status === "accepted" && !expiresOn && t("drawer.noExpiry"),
    expiresOn && runsOutBeforeEnd(expiresOn, event) && t("drawer.tooShort"),
  ].filter(Boolean);

  // Each file button compares its own document id with the pending one, so only the file being
  // opened shows as loading.
  return (
    <SurfaceCard className="tw:flex tw:flex-col tw:gap-2 tw:px-4 tw:py-3 tw:md:px-4 tw:md:py-3">
      <div className="tw:flex tw:items-center tw:gap-2">
        <span className="tw:min-w-0 tw:font-medium tw:wrap-anywhere">{name}</span>
        <StatusBadge size="small" status={status} texts="eventFileRequests:status" />
        {isOpen && (
          <span className="tw:ml-auto">
            <RowMenu name={name} actions={menu} />
          </span>
        )}
      </div>
      {notes.length > 0 && <p className="tw:text-sm tw:text-ink-soft">{notes.join(" · ")}</p>}
      {owes && !wasAsked && <p className="tw:text-sm tw:text-danger">{t("drawer.notSent")}</p>}
      {reason && <p className="tw:text-sm tw:wrap-anywhere">{reason}</p>}
      {files.map((file) => (
        <Button
          key={file.documentId}
          size="sm"
          variant="tertiary"
          fitContent
          aria-label={t("drawer.openFile", file)}
          isLoading={openFile.pendingInput?.documentId === file.documentId}
          onClick={() => openFile.start({ target, documentId: file.documentId })}
        >
          {file.name}
        </Button>
      ))}
      {isOpen && status === "received" && (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          <Button size="sm" onClick={() => setStep("accept")}>
            {t("target.accept")}
          </Button>
          <Button size="sm" variant="tertiary" onClick={() => setStep("sendBack")}>
            {t("target.sendBack")}
          </Button>
        </div>
      )}
      {step && <StepDialog step={step} target={target} onClose={() => setStep(undefined)} />}
    </SurfaceCard>
  );
}

interface StepDialogProps {
  step: Step;
  target: RequestTarget;
  onClose: () => void;
}

/**
 * Mounted only while a step is chosen, so each opening takes a new copy of the target. Accepting
 * and sending back pass a failed write to `closeOnConflict`; the other two leave the rejection to
 * the form.
 */
function StepDialog({ step, target: given, onClose }: StepDialogProps) {
  const { t } = useFileRequestLabels();
  const { accept, sendBack, moreTime, addFile } = useFileRequestMutations();
  // As it was when the dialog opened: what has come since hasn't been looked at.
  const [target] = useState(given);
  const { name } = target;
  // Shared by the three forms, and the reason dialog borrows its title and label. For "moreTime"
  // the keys are `target.moreTimeTitle` and `target.moreTime`; "addFile" differs, with
  // `target.add` on its button.
  const dialog = {
    title: t(`target.${step}Title`, { name }),
    submitLabel: t(step === "addFile" ? "target.add" : `target.${step}`),
    draftName: false,
    onClose,
  } as const;
  // Used both for accepting and for adding a file, which each submit `expiresOn`.
  const expiryField = <DateField name="expiresOn" label={t("target.expiresOn")} hint={t("target.expiresHint")} />;

  if (step === "sendBack")
    return (
      <ReasonDialog
        title={dialog.title}
        label={t("target.sendBackReason")}
        confirmLabel={dialog.submitLabel}
        onConfirm={(reason) => sendBack({ target, reason }).catch(closeOnConflict)}
        onClose={onClose}
      />
    );
  // Starts from the date on the first file, which can be confirmed or corrected before accepting.
  // Without a file or a date the field starts empty.
  if (step === "accept")
    return (
      <FormDialog
        {...dialog}
        initialValues={{ expiresOn: target.files[0]?.expiresOn ?? "" }}
        onSubmit={({ expiresOn }) => accept({ target, expiresOn }).catch(closeOnConflict)}
      >
        {expiryField}
      </FormDialog>
    );
  // Starts from the present due time, so it is moved and not entered anew.
  if (step === "moreTime")
    return (
      <FormDialog
        {...dialog}
        initialValues={{ dueAt: target.dueAt }}
        onSubmit={({ dueAt }) => moreTime({ target, dueAt })}
      >
        <MomentField onViewersClock isEnd name="dueAt" label={t("target.dueAt")} required />
      </FormDialog>
    );
  // What remains is "addFile", and a step added to the type without a branch above would end up
  // here as well. The file starts as null, and `file!` relies on the field being required.
  return (
    <FormDialog
      {...dialog}
      initialValues={{ file: null as File | null, expiresOn: "" }}
      onSubmit={({ file, expiresOn }) => addFile({ target, file: file!, expiresOn })}
    >
      <ChosenFileField name="file" label={t("target.file")} required={t("target.fileRequired")} />
      {expiryField}
    </FormDialog>
  );
}
