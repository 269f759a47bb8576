import { PlainSection } from "../PlainSection";
import { tasks } from "../tasks";

export const TasksSection = () => <PlainSection section="tasks" of={tasks} />;
