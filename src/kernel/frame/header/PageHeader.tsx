import type { ReactNode } from "react";
import type { Crumb } from "../navigation/navigation";
import { Breadcrumbs } from "./Breadcrumbs";
import { SectionPicture } from "./SectionPicture";

interface PageHeaderProps {
  breadcrumbs: Crumb[];
  poster?: string | null;
  actions?: ReactNode;
}

/** The way to a page and its buttons, for pages whose place the frame's header doesn't name. */
export function PageHeader({ breadcrumbs, poster, actions }: PageHeaderProps) {
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
      {poster && <SectionPicture name={breadcrumbs.at(-1)?.label ?? ""} imageURL={poster} />}
      <Breadcrumbs crumbs={breadcrumbs} />
      {actions && <div className="tw:ml-auto tw:flex tw:flex-wrap tw:gap-2">{actions}</div>}
    </div>
  );
}
