/*
 * Switches a brand's public guidelines page on or off, shows its link and sets or clears its
 * password. Both kinds of change go through one write, which sends just the part that changed and
 * patches the answer into the cached guidelines. The parent reads `state` from that cache, so the
 * controls follow the patch.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readSaved } from "@/kernel/api/record";
import { patchQuery } from "@/kernel/cache/patch";
import { appConfig } from "@/kernel/config";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { TextField } from "@/kit/form/TextField";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { guidelinesPath, guidelinesQuery, PublicPage, readGuidelines, type BrandGuidelines } from "../brand-guidelines";

/** An empty password removes the password. */
type Change = { enabled: boolean } | { password: string };

/**
 * Picks the ending of the toast's text key: `{ enabled: false }` gives "disabled", and `{
 * password: "" }` gives "passwordCleared".
 */
function newsOf(change: Change): string {
  if ("enabled" in change) return change.enabled ? "enabled" : "disabled";
  return change.password ? "passwordSet" : "passwordCleared";
}

/**
 * `state` is null while the server has given no public page, which shows as off and without a
 * password. The form refuses an empty password, so clearing it takes the separate button, which
 * sends "" past that validation.
 */
export function PublicPageSection({ brandId, state }: { brandId: string; state: PublicPage | null }) {
  const { t } = useTranslation("brandGuidelines", { keyPrefix: "publicPage" });
  const save = useWrite({
    async write(change: Change) {
      const answer = await apiClient.put(`${guidelinesPath(brandId)}/public-page`, change);
      // Falls back to reading the whole guidelines when the answer holds no public page, and takes
      // that part from them.
      return readSaved(PublicPage, answer, undefined) ?? (await readGuidelines(brandId)).publicPage;
    },
    // Replaces `publicPage` alone, leaving the other cached guidelines as they are. With nothing
    // cached there is nothing to patch, and the value stays empty.
    onSuccess: (publicPage) =>
      patchQuery<BrandGuidelines>(guidelinesQuery(brandId).queryKey, (saved) => saved && { ...saved, publicPage }),
    // The toast depends on what was sent, not on the answer, hence the second argument.
    success: (_, change) => t(`toast.${newsOf(change)}`),
    failure: t("saveFailed"),
  });
  // Falsy without a token, which hides the link even when sharing is on. The token is encoded
  // because it becomes one segment of the path.
  const publicUrl = state?.token && `${appConfig.API_CONSUMER}/brand-guidelines/${encodeURIComponent(state.token)}`;

  return (
    <>
      <SwitchField
        label={t("share")}
        description={t("shareHint")}
        checked={!!state?.enabled}
        disabled={save.isPending}
        data-confirms
        onChange={(_, enabled) => save.start({ enabled })}
      />
      {state?.enabled && publicUrl && (
        <p className="tw:flex tw:items-center tw:gap-2">
          <a className="tw:link tw:min-w-0 tw:wrap-anywhere" href={publicUrl} target="_blank" rel="noreferrer">
            {publicUrl}
          </a>
          <Clipboard text={publicUrl} iconSize={16} ariaLabel={t("copyLink")} />
        </p>
      )}
      <Form
        initialValues={{ password: "" }}
        now={false}
        validate={({ password }) => ({ password: !password && t("passwordNeeded") })}
        onSubmit={save}
        clearsOnSubmit
        draftName={false}
      >
        <TextField
          name="password"
          type="password"
          autoComplete="new-password"
          className="tw:max-w-sm"
          label={t(state?.hasPassword ? "newPassword" : "password")}
          hint={t(state?.hasPassword ? "hasPassword" : "noPassword")}
        />
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          <SubmitButton variant="tertiary">{t(state?.hasPassword ? "changePassword" : "setPassword")}</SubmitButton>
          {state?.hasPassword && (
            <Button
              variant="ghost"
              disabled={save.isPending}
              data-confirms
              onClick={() => save.start({ password: "" })}
            >
              {t("clearPassword")}
            </Button>
          )}
        </div>
      </Form>
    </>
  );
}
