/*
 * Asks which teammates should get a test of a campaign, posts the choice and reports the outcome
 * in toasts. The options come from a query for the brand's test recipients. The form's `ids` go
 * through `useWrite`, and the parsed answer decides which toasts appear.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { id, list, readAnswer, record, text } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { MultiSelectField } from "@/kit/form/fields";
import { showToast } from "@/kit/popups/toast";
import { comma } from "@/kit/values/sentences";
import { messagingPath } from "../messaging-api";
import { campaignPath } from "../campaign-service";

const Teammate = record({ id, name: text });
const TestResult = record({ sent: list(record({ to: text })), sentTo: text, skipped: list(record({ name: text })) });

interface TestDialogProps {
  brandId: string;
  campaignId: string;
  onClose: () => void;
}

export function TestDialog({ brandId, campaignId, onClose }: TestDialogProps) {
  const { t } = useTranslation("messaging", { keyPrefix: "test" });
  const team = useQuery(listQuery({ path: messagingPath(brandId, "test-recipients"), of: Teammate }));
  const test = useWrite({
    async write({ ids }: { ids: string[] }, attempt) {
      // With nobody picked the body has no `recipient_ids` key at all, not even an empty list; the
      // field's placeholder shows that case as `onlyMe`.
      const body = ids.length ? { recipient_ids: ids } : {};
      return readAnswer(TestResult, await apiClient.post(campaignPath(brandId, campaignId, "test"), body, attempt));
    },
    failure: t("failed"),
    onSuccess({ sent, sentTo, skipped }) {
      // `sentTo` counts only while `sent` is empty: an empty list with a `sentTo` gives one person
      // reached, and both empty give none, which leads to the warning.
      const reached = sent.length || !sentTo ? sent.map(({ to }) => to) : [sentTo];
      if (!reached.length) showToast(t("reachedNobody"), "warning");
      else
        showToast(reached.length === 1 ? t("sent", { to: reached[0] }) : t("sentToPeople", { count: reached.length }));
      const names = skipped.map(({ name }) => name).join(comma());
      // Doesn't depend on the toast above: a test that reaches one person and skips two shows
      // both.
      if (skipped.length) showToast(t("skippedNoPhone", { count: skipped.length, names }), "warning");
    },
  });
  return (
    <FormDialog
      size="sm"
      title={t("title")}
      submitLabel={t("send")}
      initialValues={{ ids: [] as string[] }}
      onSubmit={test}
      onClose={onClose}
    >
      <MultiSelectField
        name="ids"
        label={t("recipients")}
        hint={t("recipientsHint")}
        placeholder={t("onlyMe")}
        options={(team.data ?? []).map((person) => ({ value: person.id, label: person.name }))}
      />
    </FormDialog>
  );
}
