/*
 * Shows the icons of the set in a grid, each above its name.
 */
import { Icon } from "./Icon";
import { isIconName, lineIcons } from "./icon-drawings";
import { pictures } from "./icon-pictures";

/**
 * Object.keys gives plain strings, so the filter also narrows them to icon names. Pictures get no
 * size, because one number would set both width and height.
 */
export default function IconExample() {
  return (
    <ul className="tw:grid tw:grid-cols-[repeat(auto-fill,minmax(100px,1fr))] tw:items-end tw:gap-1">
      {[...Object.keys(lineIcons), "star-active", "events-active", ...Object.keys(pictures)]
        .filter(isIconName)
        .map((name) => (
          <li key={name} className="tw:flex tw:flex-col tw:items-center tw:gap-2 tw:py-3 tw:text-center tw:text-2xs">
            <Icon name={name} size={name in pictures ? undefined : 20} className="tw:max-w-full" />
            <span className="tw:text-ink-soft">{name}</span>
          </li>
        ))}
    </ul>
  );
}
