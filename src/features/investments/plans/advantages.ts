export const STEPS = [
  'Pick a plan and purchase seats.',
  'Our bots trade on your behalf.',
  'Paper plans are simulated; Live plans use real capital.',
  'Weekly payouts are distributed proportionally.',
]

export const ADVANTAGES = [
  {
    icon: 'precision_manufacturing',
    label: 'Automated Execution',
    text: 'Bots trade around the clock without emotional bias.',
  },
  { icon: 'groups', label: 'Pooled Capital', text: 'Shared budget lowers individual entry barriers.' },
  { icon: 'balance', label: 'Fair Distribution', text: 'Payouts split proportionally by seat ownership.' },
  { icon: 'science', label: 'Paper Testing', text: 'Simulate strategies before committing real capital.' },
  { icon: 'visibility', label: 'Full Transparency', text: 'Clear budgets, seat costs, and bot allocation.' },
  { icon: 'psychology', label: 'Proven Algorithms', text: 'Strategies built on data, not gut feelings.' },
]
