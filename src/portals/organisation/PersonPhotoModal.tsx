/*
 * Lets an organisation put a photo on somebody's pass, by uploading it or by making a link that
 * the person can be sent. PhotoDialog owns the two requests and the error text, while OpenModal
 * keeps what has come of them: whether a photo was uploaded, and the link's address. Both requests
 * pass through tell, which clears the old error, notes a new one and still hands the outcome on.
 * The email button appears once there is a link, as the letter has to contain it.
 */
import { useState } from "react";
import { claimFailure } from "@/kernel/form/untold-failures";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { FileUploader } from "@/kit/files/FileUploader";
import { Input } from "@/kit/inputs/Input";
import { Callout } from "@/kit/status/Callout";
import { mailTo } from "@/kit/values/email-address";
import { useOrganisationLabels } from "@/people/useOrganisationLabels";
import type { Person } from "./people";
import { useOrganisationPeopleActions } from "./useOrganisationPeopleActions";

interface PersonPhotoModalProps {
  /** Nobody while it is closed. */
  person: Person | null;
  isUploading: boolean;
  isMakingLink: boolean;
  error: string | null;
  onClose: () => void;
  /**
   * The answer isn't read; whether the promise is kept or broken decides if the thanks are shown.
   */
  onUpload: (file: File) => Promise<unknown>;
  /**
   * Its url fills the read-only field, the copy button and the letter.
   */
  onMakeLink: () => Promise<{ url: string }>;
}

/** The photo for somebody's pass, which can also come from themselves by a link. */
function PersonPhotoModal({ person, ...props }: PersonPhotoModalProps) {
  // The key gives another person a fresh OpenModal, so neither the thanks nor the link of the one
  // before can show under the wrong name.
  return person && <OpenModal key={person.id} person={person} {...props} />;
}

/**
 * Narrows person to somebody, so that OpenModal needs no checks for null.
 */
type OpenModalProps = PersonPhotoModalProps & { person: Person };

function OpenModal({ person, isUploading, isMakingLink, error, onClose, onUpload, onMakeLink }: OpenModalProps) {
  const { t } = useOrganisationLabels();
  // A later upload that fails sets this back to false, so the thanks don't stand beside an error.
  const [isUploaded, setUploaded] = useState(false);
  // Undefined until a link is made, and left so when making it fails, which keeps the button there
  // for another try.
  const [url, setUrl] = useState<string>();
  const { personName: name, email, hasPhoto } = person;
  // URLSearchParams writes a space as a plus and a real plus as %2B. That is why the address below
  // can turn each plus left into %20 without harming the text: "a b+c" becomes "a+b%2Bc" and then
  // "a%20b%2Bc".
  const letter = new URLSearchParams({
    subject: t("page.photo.emailSubject"),
    body: t("page.photo.emailBody", { name, url }),
  });
  return (
    <BaseModal
      isOpen
      title={t("page.photo.title", { name })}
      onClose={onClose}
      actions={
        <Button variant="tertiary" onClick={onClose}>
          {t(isUploaded ? "actions.done" : "actions.close")}
        </Button>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <FileUploader
          accept="image/jpeg,image/png,image/webp"
          filetype="image"
          title={t(hasPhoto || isUploaded ? "page.photo.replace" : "page.photo.upload")}
          subLabel={t("page.photo.help")}
          busy={isUploading}
          onFileSelect={(file) =>
            void onUpload(file).then(
              () => setUploaded(true),
              () => setUploaded(false),
            )
          }
        />
        {isUploaded && (
          <Callout iconName="tick-circle" role="status">
            {t("page.photo.thanks")}
          </Callout>
        )}
        <p>{t("page.photo.orLink")}</p>
        {url ? (
          <>
            <div className="tw:flex tw:items-center tw:gap-2">
              <Input
                readOnly
                aria-label={t("page.photo.linkLabel")}
                value={url}
                onFocus={({ target }) => target.select()}
                className="tw:grow"
              />
              <Clipboard text={url} ariaLabel={t("page.photo.copy")} tooltipText={t("page.photo.copy")} />
            </div>
            <Button
              as="a"
              size="sm"
              variant="tertiary"
              className="tw:self-start"
              // Mail programs take a plus for itself, not for a space.
              href={`${mailTo(email ?? "")}?${letter.toString().replaceAll("+", "%20")}`}
            >
              {t("page.photo.email")}
            </Button>
            <p className="tw:text-sm tw:text-ink-soft">{t("page.photo.linkHelp")}</p>
          </>
        ) : (
          <Button
            size="sm"
            variant="tertiary"
            className="tw:self-start"
            isLoading={isMakingLink}
            onClick={() =>
              void onMakeLink().then(
                (made) => setUrl(made.url),
                () => {},
              )
            }
          >
            {t("page.photo.makeLink")}
          </Button>
        )}
        {error && (
          <Callout iconName="warning" role="alert">
            {error}
          </Callout>
        )}
      </div>
    </BaseModal>
  );
}

interface PhotoDialogProps {
  /** Leave it out where the dialog is drawn only while it is open. */
  isOpen?: boolean;
  token: string;
  person: Person | null;
  onClose: () => void;
}

/**
 * The exclamation marks after person hold because the two callbacks are called from OpenModal
 * alone, which is drawn just for somebody.
 */
export function PhotoDialog({ token, person, onClose }: PhotoDialogProps) {
  const { uploadPhoto, photoLink } = useOrganisationPeopleActions(token);
  const [error, setError] = useState<string | null>(null);

  /** What went wrong stands in the dialog until the next try. */
  async function tell<Answer>(attempt: Promise<Answer>): Promise<Answer> {
    // Cleared before the outcome is known, so an old message doesn't stay beside a new try that is
    // under way.
    setError(null);
    // This catch hangs on a branch of its own. The promise returned below still fails for the
    // caller, which needs that to tell success from failure. Where claimFailure has no text to
    // give, no error is shown.
    attempt.catch((failure: unknown) => setError(claimFailure(failure) ?? null));
    return attempt;
  }
  return (
    <PersonPhotoModal
      person={person}
      isUploading={uploadPhoto.isPending}
      isMakingLink={photoLink.isPending}
      error={error}
      onClose={onClose}
      onUpload={(file) => tell(uploadPhoto({ personId: person!.id, file }))}
      onMakeLink={() => tell(photoLink(person!.id))}
    />
  );
}
