/*
 * Draws a button with a cropped thumbnail, and a dialog that shows the same address uncropped.
 * Both read `source`, so an address that failed in the thumbnail isn't used in the dialog either.
 */
import { useState, type ReactNode } from "react";
import { BaseModal } from "./BaseModal";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";

interface ImageLightboxProps {
  /** Addresses of the same image, tried in turn until one loads. */
  sources: readonly string[];
  alt: string;
  openLabel: string;
  title?: ReactNode;
  onOpenChange?: (isOpen: boolean) => void;
  className?: string;
}

/** A thumbnail that opens its image at full size. */
export function ImageLightbox(props: ImageLightboxProps) {
  // A different list of addresses remounts the component, which starts again from the first one.
  // The key is made of the contents, so a new array with the same addresses keeps its state.
  return <Lightbox key={props.sources.join("\n")} {...props} />;
}

function Lightbox({ sources, alt, openLabel, title, onOpenChange, className }: ImageLightboxProps) {
  // Counts failed loads and is also the index of the address in use. With two addresses, the
  // second error makes it 2, `sources[2]` is undefined and nothing is drawn.
  const [failures, setFailures] = useState(0);
  const [isOpen, setOpen] = useState(false);
  const source = sources[failures];
  if (!source) return null;

  // Opening and closing both pass through here, so the caller hears of each.
  function change(next: boolean) {
    setOpen(next);
    onOpenChange?.(next);
  }

  return (
    <>
      <button
        type="button"
        aria-label={openLabel}
        onClick={() => change(true)}
        className={cn(
          "tw:relative tw:block tw:aspect-16/10 tw:w-full tw:max-w-70 tw:cursor-zoom-in tw:overflow-hidden tw:rounded-control tw:border tw:border-line tw:bg-sunken tw:hover:border-line-strong",
          className,
        )}
      >
        <img
          src={source}
          alt={alt}
          loading="lazy"
          onError={() => setFailures(failures + 1)}
          className="tw:size-full tw:object-cover tw:object-top-left"
        />
        <span className="tw:absolute tw:right-2 tw:bottom-2 tw:grid tw:size-7 tw:place-items-center tw:rounded-full tw:bg-surface tw:shadow-floating">
          <Icon name="input-search" size={14} />
        </span>
      </button>
      <BaseModal
        isOpen={isOpen}
        onClose={() => change(false)}
        size="xl"
        title={title}
        contentLabel={alt}
        destroyOnClose
      >
        <img src={source} alt={alt} className="tw:mx-auto tw:max-h-[75vh] tw:rounded-control tw:object-contain" />
      </BaseModal>
    </>
  );
}
