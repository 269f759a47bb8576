import { useState, type ReactNode } from "react";
import { asset } from "@/kernel/asset";
import { cn } from "@/kit/cn";
import { toSafeAddress } from "@/kit/values/web-address";

interface MediaPictureProps {
  /** The first of these that there is. */
  from: (string | null | undefined)[];
  /** Stands where there is no picture. */
  fallback?: ReactNode;
  className?: string;
}

/** A post's picture, as its network serves it. Such addresses run out. */
export function MediaPicture({ from, fallback, className }: MediaPictureProps) {
  const [broken, setBroken] = useState<string>();
  const address = toSafeAddress(asset(from.find(Boolean)));
  const box = cn("tw:block tw:w-full tw:rounded-control tw:bg-sunken", className);
  if (address && address !== broken)
    return (
      <img
        src={address}
        alt=""
        loading="lazy"
        onError={() => setBroken(address)}
        className={cn(box, "tw:object-cover")}
      />
    );
  return (
    <span className={cn(box, "tw:grid tw:place-items-center tw:p-2 tw:text-center tw:text-sm tw:text-ink-soft")}>
      {fallback}
    </span>
  );
}
