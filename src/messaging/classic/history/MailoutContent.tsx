/*
 * Shows one mail-out in a modal, as plain text with its line breaks if it has content and
 * otherwise as HTML in a frame, titled by its subject unless a title is given.
 */
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { EmailFrame } from "../EmailFrame";
import type { Mailout } from "./mailout";

interface MailoutContentProps {
  mailout: Mailout;
  title?: string;
  onClose: () => void;
}

/** What an email or a text says. */
export const MailoutContent = ({ mailout, title = mailout.subject, onClose }: MailoutContentProps) => (
  <BaseModal isOpen size="lg" title={title} onClose={onClose}>
    {mailout.content ? (
      <p className="tw:wrap-anywhere tw:whitespace-pre-line">{mailout.content}</p>
    ) : (
      <EmailFrame html={mailout.body} />
    )}
  </BaseModal>
);
