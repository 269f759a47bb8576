/*
 * Opens one person in a drawer, with their contact details, skills, confirmed age and past events,
 * and lets those who may edit change the profile or manage the link to the person's page. The
 * outer component loads the record by ref and mounts the facts only once it is there. The facts
 * hold which editor is open and show it as a form dialog. Each dialog starts from the loaded
 * profile and its version, and hands the result to an action bound to the same brand and ref.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Link } from "react-router";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { NumberField, TagsField } from "@/kit/form/fields";
import { PhoneLink } from "@/kit/phone/PhoneLink";
import { Part } from "@/kit/layout/Part";
import { LoadState } from "@/kit/status/LoadState";
import { usePeopleLabels } from "@/people/usePeopleLabels";
import { useVenueWork } from "../work/venue-work";
import { personQuery, type PersonDetail } from "./people";
import { usePersonActions } from "./usePersonActions";

interface PersonDrawerProps {
  personRef: string;
  onClose: () => void;
}

export function PersonDrawer({ personRef, onClose }: PersonDrawerProps) {
  const { t } = usePeopleLabels();
  // Until the record has arrived there is no name, so the title falls back to a loading text; the
  // drawer itself is open from the start.
  const person = useQuery(personQuery(useVenueWork().brandId, personRef));
  return (
    <Drawer
      open
      isBodyTabStop
      title={person.data?.name ?? t("brand.loadingPerson")}
      panelClassName="tw:w-full tw:sm:w-[520px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
    >
      <LoadState of={person} failedTitle={t("errors.loadTitle")}>
        {(loaded) => <PersonFacts personRef={personRef} person={loaded} />}
      </LoadState>
    </Drawer>
  );
}

/**
 * The two parts of the profile that have an editor. Each value has a button and a dialog of its
 * own below, so a new one needs both.
 */
type Edited = "skills" | "age";

interface PersonProps {
  personRef: string;
  person: PersonDetail;
}

/**
 * Gets a loaded person, so it needs no loading state of its own. Contact details that are empty
 * are left out, while skills and age keep their heading and say that nothing is known.
 */
function PersonFacts({ personRef, person }: PersonProps) {
  const { t, format, recordLine } = usePeopleLabels();
  const { brandId, canEdit } = useVenueWork();
  // The two link actions differ in use: sendLink shows on its button that it is pending, while
  // stopLinks brings a dialog that has to be rendered at the end of this component.
  const { sendLink, stopLinks } = usePersonActions(brandId, personRef);
  // Undefined means that no editor is open. One value for both means that the two dialogs can't be
  // open together.
  const [edited, setEdited] = useState<Edited>();
  const { email, phone, role, profile, worked } = person;
  // Gives false without the right to edit, which React renders as nothing, so the parts below can
  // call it without checking.
  const editor = (what: Edited, label: string) =>
    canEdit && (
      <Button size="sm" variant="tertiary" fitContent onClick={() => setEdited(what)}>
        {label}
      </Button>
    );
  // The record and the worked events may be missing from the answer. Both are tested for being
  // there before use, since calling map on a missing list would throw.
  return (
    <>
      {person.record && <p>{recordLine(person.record)}</p>}
      <DefinitionList layout="rows">
        {role && <DefinitionItem label={t("person.role")}>{role}</DefinitionItem>}
        {email && (
          <DefinitionItem label={t("person.email")}>
            <a href={`mailto:${email}`}>{email}</a>
          </DefinitionItem>
        )}
        {phone && (
          <DefinitionItem label={t("person.phone")}>
            <PhoneLink phone={phone} />
          </DefinitionItem>
        )}
      </DefinitionList>
      <Part title={t("person.skills")}>
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          {profile.skills.length
            ? profile.skills.map((skill) => <Badge key={skill} variant="tertiary" text={skill} />)
            : t("person.noSkills")}
        </div>
        {editor("skills", t("person.changeSkills"))}
      </Part>
      <Part title={t("person.age")}>
        <span>
          {profile.minimumAge === null ? t("person.noAge") : t("person.ageConfirmed", { age: profile.minimumAge })}
        </span>
        {editor("age", t("person.confirmAge"))}
      </Part>
      {canEdit && (
        <Part title={t("person.page")}>
          <p className="tw:text-sm tw:text-ink-soft">{t("person.pageHint")}</p>
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            <Button
              size="sm"
              variant="tertiary"
              data-confirms
              isLoading={sendLink.isPending}
              onClick={() => sendLink.start()}
            >
              {t("person.sendLink")}
            </Button>
            <Button size="sm" variant="ghost" data-confirms onClick={() => stopLinks.start()}>
              {t("person.stopLinks")}
            </Button>
          </div>
        </Part>
      )}
      {worked && (
        <Part title={t("person.events")}>
          <RecordList>
            {worked.map(({ id, name, startsOn }) => (
              <RecordRow key={id} title={<Link to={`/event/${id}/management/shifts`}>{name}</Link>}>
                {format.day(startsOn)}
              </RecordRow>
            ))}
          </RecordList>
        </Part>
      )}
      {edited === "skills" && <SkillsDialog {...{ personRef, person }} onClose={() => setEdited(undefined)} />}
      {edited === "age" && <AgeDialog {...{ personRef, person }} onClose={() => setEdited(undefined)} />}
      {stopLinks.dialog}
    </>
  );
}

interface EditorProps extends PersonProps {
  onClose: () => void;
}

/**
 * Edits the complete list of skills: the form starts with those the person has, and not with an
 * empty field for additions.
 */
function SkillsDialog({ personRef, person, onClose }: EditorProps) {
  const { t } = usePeopleLabels();
  const { updateSkills } = usePersonActions(useVenueWork().brandId, personRef);
  // The version must come from the same profile as the skills, because a save names the version
  // that it started from.
  const { skills, version } = person.profile;
  // The draft place holds both the kind of editor and the ref, which keeps one person's unsaved
  // skills apart from another's and from the age form.
  return (
    <FormDialog
      size="sm"
      title={t("person.changeSkills")}
      draftPlace={`skills/${personRef}`}
      initialValues={{ skills, version }}
      onSubmit={updateSkills}
      onClose={onClose}
    >
      <TagsField name="skills" label={t("person.skills")} hint={t("person.skillsHint")} />
    </FormDialog>
  );
}

function AgeDialog({ personRef, person, onClose }: EditorProps) {
  const { t } = usePeopleLabels();
  const { confirmAge } = usePersonActions(useVenueWork().brandId, personRef);
  // A minimum age of null means that none is confirmed, and the form then proposes 18. A stored 21
  // stays 21. The field takes 1 to 99 and can't be left empty.
  const { minimumAge, version } = person.profile;
  return (
    <FormDialog
      size="sm"
      title={t("person.confirmAge")}
      submitLabel={t("person.confirmAgeSubmit")}
      draftPlace={`minimum-age/${personRef}`}
      initialValues={{ minimumAge: minimumAge ?? 18, version }}
      onSubmit={confirmAge}
      onClose={onClose}
    >
      <NumberField
        name="minimumAge"
        label={t("person.minimumAge")}
        hint={t("person.minimumAgeHint")}
        min={1}
        max={99}
        required
      />
    </FormDialog>
  );
}
