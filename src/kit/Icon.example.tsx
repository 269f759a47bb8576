/*
 * Draws the icon set as a grid with each name below its icon, plus two samples of the "-active"
 * look.
 */
import { Icon, isIconName } from "./Icon";
import { lineIcons, pictures } from "./icon-drawings";

export default function IconExample() {
  // `Object.keys` yields plain strings, which the `isIconName` filter narrows to the type that
  // `Icon` accepts.
  return (
    <ul className="tw:grid tw:grid-cols-[repeat(auto-fill,minmax(128px,1fr))] tw:gap-2">
      {[...Object.keys(lineIcons), "star-active", "events-active", ...Object.keys(pictures)]
        .filter(isIconName)
        .map((name) => (
          <li key={name} className="tw:flex tw:flex-col tw:items-center tw:gap-2 tw:rounded-control tw:p-3 tw:text-2xs">
            <Icon name={name} size={name in lineIcons || name.endsWith("-active") ? 20 : undefined} />
            <span className="tw:text-ink-soft">{name}</span>
          </li>
        ))}
    </ul>
  );
}
