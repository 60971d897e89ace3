/** The codes and messages with which plugins report that the user has cancelled. */
const CANCELLED = [
  'OS-PLUG-BARC-0006',
  'OS-PLUG-CAMR-0006',
  'OS-PLUG-CAMR-0013',
  'OS-PLUG-CAMR-0020',
  'Share canceled',
  'pickFiles canceled.',
];

/** Returns what the user has selected in a plugin, or undefined if the user has cancelled. */
export async function unlessCancelled<Choice>(choice: Promise<Choice>): Promise<Choice | undefined> {
  try {
    return await choice;
  } catch (error) {
    const { code, message } = error as { code?: string; message?: string };
    if (CANCELLED.some((reason) => reason === code || reason === message)) return undefined;
    throw error;
  }
}
