/*
 * Chooses between the guest's form and the handoff of a draft to a brand, depending on whether a
 * user is signed in. The session check comes first, its result goes to the draft query, and
 * nothing but the loading state appears until that query has data. The form then starts from
 * unsent values, the stored draft or a template.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import type { GuestDraft } from "@/auth/guest-draft-service";
import { usePendingGuestDraft } from "@/auth/usePendingGuestDraft";
import { useDocumentTitle } from "@/kernel/document-title";
import { Form } from "@/kernel/form/Form";
import { useSessionCheck } from "@/kernel/session/useSessionCheck";
import { useAppSelector } from "@/kernel/store/store";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { LoadState } from "@/kit/status/LoadState";
import { startingValues } from "./guest-values";
import { GuestDraftHandoff } from "./GuestDraftHandoff";
import { GuestEditor } from "./GuestEditor";
import { unsentValues } from "./useGuestAutosave";

/** A visitor starts an event here, and comes back signed in to take it into a brand. */
export function GuestStartPage() {
  const { t } = useTranslation("events");
  const isKnown = useSessionCheck();
  const isSignedIn = useAppSelector(({ auth }) => !!auth.user);
  const pending = usePendingGuestDraft(isKnown);
  useDocumentTitle(t("guestStart.title"));
  const loading = <LoadingBar className="tw:min-h-dvh" size="sm" />;
  // Undefined means that there is no result yet, while null is a result: no draft. Null must pass,
  // since a first visit starts with an empty form.
  if (pending.data === undefined)
    return (
      <LoadState of={pending} loading={loading}>
        {() => null}
      </LoadState>
    );
  return isSignedIn ? <GuestDraftHandoff draft={pending.data} /> : <GuestForm draft={pending.data} />;
}

function GuestForm({ draft }: { draft: GuestDraft | null }) {
  const { t } = useTranslation("events");
  const [address] = useSearchParams();
  // The initializer runs once per mount, so a later refetch of the draft doesn't replace what the
  // visitor is typing.
  const [initialValues] = useState(() => {
    // Unsent values win over the stored draft's. Spreading a null draft below adds nothing.
    const values = unsentValues() ?? draft?.values;
    return startingValues({ ...draft, values }, address.get("template") ?? "", t);
  });
  // Submitting does nothing here, because `GuestEditor` saves the values and leads onward through
  // its links.
  return (
    <Form initialValues={initialValues} draftName={false} onSubmit={() => {}} aria-label={t("guestStart.title")}>
      <GuestEditor />
    </Form>
  );
}
