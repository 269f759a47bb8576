/*
 * Makes a link to a pack for one chosen person and then shows it as text and QR code, ready to
 * copy. The dialog has two stages, and `made` decides between them: the form is shown until a link
 * has been made, and the finished link after that. The answer is kept only in this component's
 * state, so closing the dialog loses the address.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { linkAddressOf } from "@/kernel/shareable-address";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { QrCode } from "@/kit/display/QrCode";
import { SelectField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import { toSafeAddress } from "@/kit/values/web-address";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useDocumentPackLabels } from "../useDocumentPackLabels";
import { packPeopleQuery, type DocumentPack, type PackLinkMade } from "./packs";
import { useDocumentPackMutations } from "./useDocumentPackMutations";

interface SharePackDialogProps {
  pack: DocumentPack;
  onClose: () => void;
}

/** One person's link, to be shared another way than by email. */
export function SharePackDialog({ pack, onClose }: SharePackDialogProps) {
  const { t } = useDocumentPackLabels();
  const { eventId } = useWorkspace();
  const people = useQuery(packPeopleQuery(eventId, pack.id));
  const { makeLink } = useDocumentPackMutations(eventId);
  // The name is kept beside the link, as the answer from `makeLink` carries no name and the second
  // stage no longer reads the people.
  const [made, setMade] = useState<PackLinkMade & { name: string }>();
  const title = t("link.title", { name: pack.name });

  // Comes after all the hooks, since React needs the same hooks to run in the same order at every
  // render.
  if (made) return <PackLinkReady title={title} made={made} onClose={onClose} />;
  return (
    <FormDialog
      title={title}
      submitLabel={t("link.make")}
      draftName={false}
      initialValues={{ recipient: "" }}
      onSubmit={async ({ recipient }, { keepEditing }) => {
        const link = await makeLink({ packId: pack.id, recipient });
        // Submitting isn't the end here: the dialog has to stay for the link to be shown, so the
        // form is told before `setMade` replaces it.
        keepEditing();
        // Looked up in the list as it stands at that moment. Somebody no longer in it gets an
        // empty name, and the link is shown all the same.
        setMade({ ...link, name: people.data?.find(({ ref }) => ref === recipient)?.name ?? "" });
      }}
      onClose={onClose}
    >
      <p>{t("link.body")}</p>
      {people.data?.length === 0 && <Callout>{t(`send.nobody.${pack.audience}`)}</Callout>}
      <SelectField
        name="recipient"
        label={t("link.who")}
        placeholder={t("link.whoPlaceholder")}
        required
        isSearchable
        isLoading={people.isPending}
        options={(people.data ?? []).map(({ ref: value, name: label }) => ({ value, label }))}
      />
    </FormDialog>
  );
}

interface PackLinkReadyProps {
  title: string;
  made: PackLinkMade & { name: string };
  onClose: () => void;
}

/**
 * Shows either the address with its expiry or a warning that the link was already made. The
 * address is missing when `url` doesn't get through `toSafeAddress`, or when `linkAddressOf` gives
 * nothing for it.
 */
function PackLinkReady({ title, made: { url, link, name }, onClose }: PackLinkReadyProps) {
  const { t, dateTimeLabel } = useDocumentPackLabels();
  const safe = toSafeAddress(url);
  // The QR code, the visible link and the clipboard all take this one value, so they can't lead to
  // different places.
  const address = safe && linkAddressOf("pack", safe);
  return (
    <BaseModal isOpen title={title} onClose={onClose} actions={<Button onClick={onClose}>{t("link.done")}</Button>}>
      {address ? (
        <div className="tw:flex tw:flex-col tw:items-center tw:gap-4">
          <p className="tw:self-start">{t("link.ready", { name, until: dateTimeLabel(link.expiresAt) })}</p>
          <QrCode value={address} size={200} ariaLabel={t("link.qr", { name })} />
          <div className="tw:flex tw:max-w-full tw:items-center tw:gap-3">
            <a
              href={address}
              target="_blank"
              rel="noopener noreferrer"
              aria-label={t("link.open")}
              className="tw:wrap-anywhere"
            >
              {address}
            </a>
            <Clipboard text={address} ariaLabel={t("link.copy")} tooltipText={t("link.copy")} />
          </div>
          <Callout>{t("link.once")}</Callout>
        </div>
      ) : (
        <Callout iconName="warning">{t("link.alreadyMade")}</Callout>
      )}
    </BaseModal>
  );
}
