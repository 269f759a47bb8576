/*
 * Edits one membership while allowing for a colleague who changes or deletes it at the same time.
 * A save sends what differs from the saved values, together with their version. If it is refused
 * for a version conflict or because the membership is gone, the form stays open, the base of the
 * refused edits is remembered, and a notice inside the form offers the ways on. Settling the
 * conflict reads the membership again and moves the form onto it, after which the user saves once
 * more.
 */
import { useQuery, type UseQueryResult } from "@tanstack/react-query";
import { useEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { Link, useParams } from "react-router";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { failureStatus, isVersionConflict } from "@/kernel/api/failures";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { changesOf, withEdits } from "@/kernel/form/form-values";
import { claimFailure } from "@/kernel/form/untold-failures";
import type { Submission } from "@/kernel/form/useFormState";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { useForm } from "@/kit/form/useForm";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { CreateMembershipForm } from "./CreateMembershipForm";
import { toMembershipValues } from "./membership-rules";
import { selectMembershipData } from "./membership-selectors";
import {
  membershipPage,
  membershipQuery,
  membershipsPath,
  UPDATE_MEMBERSHIP,
  type Membership,
  type MembershipValues,
} from "./memberships";

/** What a colleague's change has made of a save; also the key of its text. */
type Clash = "saveConflict" | "loadFailed" | "keptChanges" | "deletedWhileEditing";

export function EventMembershipEdit() {
  const { t } = useTranslation("events", { keyPrefix: "membership" });
  const eventId = useOpenEvent().id;
  // The fallback satisfies the type where the route has no such parameter.
  const { membershipId = "" } = useParams();
  const goOn = useGoOn();
  const query = useQuery({
    ...membershipQuery(eventId, membershipId),
    // The list's copy shows at once, and is read again.
    initialData: () => selectMembershipData(eventId, membershipId),
    initialDataUpdatedAt: 0,
  });
  const [clash, setClash] = useState<Clash>();
  /** What the refused changes were made to. */
  const [before, setBefore] = useState<MembershipValues>();
  const update = useWrite({
    write: (changes: Partial<MembershipValues>, attempt) => UPDATE_MEMBERSHIP(eventId, membershipId, changes, attempt),
    refreshes: { path: membershipsPath(eventId) },
    success: t("saved"),
    onSuccess: () => goOn(membershipPage(eventId)),
  });

  // Failures it knows how to explain end here as a clash; others are thrown on to the form.
  async function save(values: MembershipValues, { saved, keepEditing }: Submission<MembershipValues>) {
    // Takes away the notice of the last attempt. A new clash then mounts a new one, which scrolls
    // into view again.
    setClash(undefined);
    try {
      // The version is added last, so it goes along even though it doesn't differ from the saved
      // one.
      await update({ ...changesOf(saved, values), version: values.version });
    } catch (failure) {
      const isGone = failureStatus(failure) === 404;
      if (!isGone && !isVersionConflict(failure)) throw failure;
      // Claimed because the notice tells of this failure.
      claimFailure(failure);
      keepEditing();
      // Kept as the common starting point, from which `settle` can tell the user's edits from the
      // colleague's.
      setBefore(saved);
      setClash(isGone ? "deletedWhileEditing" : "saveConflict");
    }
  }

  // The form's key is the id alone, so reading the same membership again doesn't by itself remount
  // the form and lose what was typed.
  return (
    <DashboardSectionShell
      title={t("editTitle")}
      width="focused"
      back={{ to: membershipPage(eventId), label: t("plansTitle") }}
    >
      <LoadState of={query}>
        {(membership) => (
          <CreateMembershipForm
            key={membership.id}
            draftPlace={`membership/${membership.id}`}
            initialValues={toMembershipValues(membership)}
            onSubmit={save}
          >
            {clash && <ClashNotice {...{ eventId, clash, query, before }} onChange={setClash} />}
          </CreateMembershipForm>
        )}
      </LoadState>
    </DashboardSectionShell>
  );
}

/**
 * Calling `onChange` without a clash removes the notice. `before` is what the refused edits
 * started from.
 */
interface ClashNoticeProps {
  eventId: string;
  clash: Clash;
  query: UseQueryResult<Membership>;
  before?: MembershipValues;
  onChange: (clash?: Clash) => void;
}

function ClashNotice({ eventId, clash, query, before, onChange }: ClashNoticeProps) {
  const { t } = useTranslation("events", { keyPrefix: "membership" });
  // Reaches the form around it, so the notice has to be drawn inside that form.
  const form = useForm<MembershipValues>();
  const box = useRef<HTMLDivElement>(null);
  // Runs once when the notice appears, since it may lie far from where the user is looking. `void`
  // keeps the effect from returning a value, which React would take for a cleanup.
  useEffect(() => void box.current?.scrollIntoView({ block: "center" }), []);

  // Suppose the face value was 10, the user typed 12 and a colleague renamed the plan. Keeping
  // one's changes gives the new name with 12, while reloading gives the new name with 10.
  async function settle(keepsMine: boolean) {
    const { data, error } = await query.refetch();
    // `refetch` reports a failure in its result instead of throwing, and older data may still be
    // there beside the error. Testing the error first keeps the form from being moved onto that
    // old copy.
    if (error || !data) return onChange(failureStatus(error) === 404 ? "deletedWhileEditing" : "loadFailed");
    const theirs = toMembershipValues(data);
    // What only the colleague has changed stays. The next save names what differs from theirs, also an old price.
    form.rebase(theirs, (mine) => (keepsMine ? withEdits(theirs, before ?? theirs, mine) : theirs));
    onChange(keepsMine ? "keptChanges" : undefined);
  }

  // Once the user has undone the edits, or saved them, there are no kept changes to tell of. The
  // test stands after the hooks, which must run on each render.
  if (clash === "keptChanges" && !form.isDirty) return null;
  return (
    <div ref={box}>
      <Callout role="alert" iconName={clash === "keptChanges" ? "info" : "warning"}>
        <p>{t(clash)}</p>
        {clash === "saveConflict" && <p>{t("saveConflictChoices")}</p>}
        {clash === "deletedWhileEditing" && (
          <Link className="tw:link" to={membershipPage(eventId)}>
            {t("goToMembershipPage")}
          </Link>
        )}
        {(clash === "saveConflict" || clash === "loadFailed") && (
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            <Button variant="tertiary" size="xs" disabled={query.isFetching} onClick={() => settle(true)}>
              {t("keepMyChanges")}
            </Button>
            <Button variant="tertiary" size="xs" disabled={query.isFetching} onClick={() => settle(false)}>
              {t("reloadMembership")}
            </Button>
          </div>
        )}
      </Callout>
    </div>
  );
}
