/*
 * Shows one pass in full, with its photo, access, contact details and history, and offers what can
 * be done with it. It keeps no state of its own: the pass, the writes and the steps come from the
 * caller, while type, group, zones and days are looked up from the pass through usePassSetup.
 * Buttons either call back to the caller or start one of the shared writes, and a changed pass
 * shows when the caller renders the drawer with it.
 */
import { Link } from "react-router";
import { Button } from "@/kit/actions/Button";
import { StatusDot } from "@/kit/badges/StatusDot";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { Drawer } from "@/kit/dialogs/Drawer";
import { PhotoPicker } from "@/kit/files/PhotoPicker";
import { Icon } from "@/kit/icons/Icon";
import { PhoneLink } from "@/kit/phone/PhoneLink";
import { Callout } from "@/kit/status/Callout";
import { mailTo } from "@/kit/values/email-address";
import { toSafeAddress } from "@/kit/values/web-address";
import { RecordPeople } from "@/workspace/RecordPeople";
import { sectionAddress } from "@/workspace/sections";
import { StepButtons } from "@/workspace/StepButtons";
import { useWorkspace } from "@/workspace/useWorkspace";
import { sentenceGap } from "@/kit/values/sentences";
import { stateOfPass, waitsForApproval, type PassRecord } from "../passes";
import { PassStatusPill } from "./PassStatusPill";
import { usePassesLabels } from "../usePassesLabels";
import { zoneColour } from "../zone-colours";
import { usePassSetup } from "./pass-setup";
import type { PassWrites } from "./pass-writes";
import { PassHistory } from "./PassHistory";

interface PassDrawerProps {
  /**
   * Nothing from it is copied into state, so the status, photo and names drawn are those of the
   * record given on this render.
   */
  pass: PassRecord;
  /**
   * The drawer takes its three writes from here instead of calling the hook itself, so their
   * pending states are the same ones the caller holds.
   */
  writes: PassWrites;
  /** What can be done with the pass now; to issue it comes first. */
  steps: { label: string; onClick: () => void }[];
  onEdit: () => void;
  onClose: () => void;
}

/**
 * Editing is offered whatever the status, but resending needs both an issued pass and an email
 * address. StepButtons is told the pass is waiting only if it does not also wait for approval,
 * which is the same condition under which the list puts issuing among the steps.
 */
export function PassDrawer({ pass, writes, steps, onEdit, onClose }: PassDrawerProps) {
  const { t, daysLabel, mealsLabel, dateTimeLabel } = usePassesLabels();
  // Needed for the link to the approvals, which is drawn only while the pass waits for one.
  const { eventId } = useWorkspace();
  // These take the whole pass, not an id. A type or group may not be found, so both are read with
  // a fallback below; an empty list of zones is drawn as a dash.
  const { typeOf, groupOf, zonesOf, daysOf } = usePassSetup();
  // A nameOnSource opens the callout that offers to take that name over; without one the callout
  // is left out.
  const { personName, role, organisation, email, phone, vehiclePlate, nameOnSource } = pass;
  // May be undefined. Its name stands under the title only if the pass has neither role nor
  // organisation: a role alone shows just the role, without a separator. Without a type, meals
  // count as 0 and parking rests on the pass alone. Parking needs the pass's own flag or the
  // type's; then the plate is shown, or a plain yes if there is none. A plate without either flag
  // still gives a dash.
  const type = typeOf(pass);
  // The first two carry a dialog besides their start function. Both dialogs are placed at the end
  // of the drawer, and without that they would not be drawn here. savePhoto serves for uploading,
  // replacing and removing alike: a null photo stands for removal.
  const { takeNewName, resend, savePhoto } = writes;
  return (
    <Drawer
      open
      isBodyTabStop
      title={personName}
      panelClassName="tw:w-[520px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        <>
          <Button variant="tertiary" onClick={onEdit}>
            {t("actions.edit")}
          </Button>
          {pass.status === "issued" && email && (
            <Button
              variant="tertiary"
              startIcon={<Icon name="resend" />}
              isLoading={resend.isPending}
              data-walkthrough="em-pass-resend"
              onClick={() => resend.start({ passId: pass.id, name: personName })}
            >
              {t("resend.button")}
            </Button>
          )}
          <StepButtons isWaiting={pass.status === "waiting" && !waitsForApproval(pass)} steps={steps} />
        </>
      }
    >
      <div className="tw:flex tw:items-start tw:gap-4">
        <InlineAvatar name={personName} imageUrl={toSafeAddress(pass.photoUrl)} size={72} shape="rounded" ariaHidden />
        <div className="tw:flex tw:min-w-0 tw:flex-col tw:items-start tw:gap-2">
          <p className="tw:text-ink-soft tw:wrap-anywhere">
            {[role, organisation].filter(Boolean).join(" · ") || type?.name}
          </p>
          <PassStatusPill status={stateOfPass(pass)} late={pass.late} waitsForApproval={waitsForApproval(pass)} />
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            <PhotoPicker
              label={t(pass.photoUrl ? "photo.replace" : "photo.upload")}
              accept="image/jpeg,image/png,image/webp"
              busy={savePhoto.isPending}
              onFileSelect={(photo) => savePhoto.start({ pass, photo })}
            />
            {pass.photoUrl && (
              <Button variant="ghost" data-confirms onClick={() => savePhoto.start({ pass, photo: null })}>
                {t("photo.remove")}
              </Button>
            )}
          </div>
        </div>
      </div>
      {nameOnSource && (
        <Callout iconName="warning">
          <p>{t("drawer.newName", { name: nameOnSource })}</p>
          <Button size="sm" variant="tertiary" onClick={() => takeNewName.start(pass)}>
            {t("drawer.useNewName")}
          </Button>
        </Callout>
      )}
      {waitsForApproval(pass) && (
        <Callout>
          {t("drawer.waits")}
          {sentenceGap()}
          <Link to={sectionAddress(eventId, "approvals", { view: "all" })}>{t("drawer.approvals")}</Link>
        </Callout>
      )}
      <DefinitionList>
        <DefinitionItem label={t("fields.type")}>{type?.name}</DefinitionItem>
        <DefinitionItem label={t("fields.group")}>{groupOf(pass)?.name ?? t("fields.noGroup")}</DefinitionItem>
        <DefinitionItem label={t("fields.days")}>{daysLabel(daysOf(pass))}</DefinitionItem>
        <DefinitionItem label={t("badges.meals")}>{mealsLabel(type?.access.meals_per_day ?? 0) || "—"}</DefinitionItem>
        <DefinitionItem label={t("fields.parking")}>
          {pass.parking || type?.access.includes_parking ? vehiclePlate || t("yes") : "—"}
        </DefinitionItem>
        <DefinitionItem label={t("columns.arrived")}>{dateTimeLabel(pass.arrivedAt) || "—"}</DefinitionItem>
        <DefinitionItem label={t("fields.email")}>
          {email ? <a href={mailTo(email)}>{email}</a> : undefined}
        </DefinitionItem>
        <DefinitionItem label={t("fields.phone")}>{phone ? <PhoneLink phone={phone} /> : undefined}</DefinitionItem>
      </DefinitionList>
      <section>
        <h3 className="tw:mb-1 tw:text-sm tw:font-normal tw:text-ink-soft">{t("fields.zones")}</h3>
        <ul className="tw:flex tw:flex-wrap tw:gap-x-4 tw:gap-y-1.5">
          {zonesOf(pass).map(({ id, name, colour }) => (
            <li key={id} className="tw:flex tw:items-center tw:gap-1.5">
              <StatusDot color={zoneColour(colour)} /> {name}
            </li>
          ))}
        </ul>
        {!zonesOf(pass).length && "—"}
      </section>
      <PassHistory passId={pass.id} />
      <RecordPeople hasOwnHistory kind="pass" id={pass.id} label={personName} version={pass.version} />
      {takeNewName.dialog}
      {resend.dialog}
    </Drawer>
  );
}
