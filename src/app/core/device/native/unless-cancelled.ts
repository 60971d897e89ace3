/** How the plugins report that their user has closed them without a choice: by a code, or by a text alone. */
const CANCELLED = [
  'OS-PLUG-BARC-0006',
  'OS-PLUG-CAMR-0006',
  'OS-PLUG-CAMR-0013',
  'OS-PLUG-CAMR-0020',
  'Share canceled',
  'pickFiles canceled.',
];

/** What the user has chosen with a plugin, or undefined if they have chosen nothing, which is no failure. */
export async function unlessCancelled<Choice>(choice: Promise<Choice>): Promise<Choice | undefined> {
  try {
    return await choice;
  } catch (error) {
    const { code, message } = error as { code?: string; message?: string };
    if (CANCELLED.some((reason) => reason === code || reason === message)) return undefined;
    throw error;
  }
}
